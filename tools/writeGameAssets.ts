import { createHash } from 'node:crypto';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Game files by their path in the game's data tree ("data\\sprite\\cursors.spr"). */
export type GameFiles = ReadonlyMap<string, Uint8Array>;

const FOLDER = 'game-assets';

/** Writes the files that ship with the app, named by their content, and the index that finds them by name. */
export function writeGameAssets(files: GameFiles, publicFolder: string): void {
    const folder = join(publicFolder, FOLDER);
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
    const index: Record<string, string> = {};
    for (const name of [...files.keys()].sort()) {
        const bytes = files.get(name)!;
        const path = `${FOLDER}/${createHash('sha256').update(bytes).digest('hex')}.bin`;
        writeFileSync(join(publicFolder, path), bytes);
        index[name.trim().replaceAll('\\', '/').toLowerCase()] = path;
    }
    writeFileSync(join(publicFolder, 'asset-index.json'), JSON.stringify(index));
}
