import { copyFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { sampleGameFiles } from '../../sample-game/sampleGameFiles';
import { writeDpk } from '../../sample-game/writers/writeDpk';
import { writeTouchTestSprites } from '../../sample-game/writeTouchTestSprites';
import { writeGameAssets } from '../../writeGameAssets';

// Builds the app as it ships into a folder, with the probe as a second entry that the app itself never loads.

const [outDir] = process.argv.slice(2);
const root = fileURLToPath(new URL('../../..', import.meta.url));

await build({
    root,
    publicDir: false,
    logLevel: 'error',
    build: {
        outDir,
        emptyOutDir: false,
        minify: false, // keeps the names of functions in error messages
        reportCompressedSize: false,
        rolldownOptions: {
            input: { probe: join(root, 'tools/stories/helper/probe.ts') },
            output: { entryFileNames: '[name].js' },
        },
    },
});
const files = sampleGameFiles();
writeGameAssets(files, outDir);
writeTouchTestSprites(outDir);
writeFileSync(join(outDir, 'sample.dpk'), writeDpk(files));
copyFileSync(join(root, 'public/config.js'), join(outDir, 'config.js'));
