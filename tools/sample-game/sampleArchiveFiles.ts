import { buildSparkle, paintSparkle, SPARKLE_TEXTURE } from './art/buildSparkle';
import { buildMap } from './art/land/buildMap';
import { GLADE } from './art/land/groundPlans';
import { sceneryFiles } from './sampleGameFiles';
import { writeStr } from './writers/writeStr';
import { writeTga } from './writers/writeTga';

/** Files for a test's archive: a second map with everything on it, and an effect. They need no other files. */
export function sampleArchiveFiles(): Map<string, Uint8Array> {
    return new Map([
        ...buildMap(GLADE),
        ...sceneryFiles(),
        ['data\\texture\\effect\\sparkle.str', writeStr(buildSparkle())],
        [`data\\texture\\effect\\${SPARKLE_TEXTURE}`, writeTga(paintSparkle())],
    ]);
}
