import { createHash } from 'node:crypto';
import { mkdirSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** Game files by their path in the game's data tree ("data\\sprite\\cursors.spr"). */
export type GameFiles = ReadonlyMap<string, Uint8Array>;

const FOLDER = 'game-assets';

/** Replaces a file in one step, so that a page that is served meanwhile never gets half a file. */
function replaceFile(path: string, content: Uint8Array | string, draftFolder: string): void {
    const draft = join(draftFolder, `.draft-${process.pid}`);
    writeFileSync(draft, content);
    renameSync(draft, path);
}

/** Writes the files that ship with the app, named by their content, and the index that finds them by name. */
export function writeGameAssets(files: GameFiles, publicFolder: string): void {
    const folder = join(publicFolder, FOLDER);
    mkdirSync(folder, { recursive: true });
    const earlier = new Set(readdirSync(folder).map((name) => `${FOLDER}/${name}`));
    const index: Record<string, string> = {};
    for (const name of [...files.keys()].sort()) {
        const bytes = files.get(name)!;
        const path = `${FOLDER}/${createHash('sha256').update(bytes).digest('hex')}.bin`;
        if (!earlier.has(path)) replaceFile(join(publicFolder, path), bytes, publicFolder);
        index[name.trim().replaceAll('\\', '/').toLowerCase()] = path;
    }
    replaceFile(join(publicFolder, 'asset-index.json'), JSON.stringify(index), publicFolder);
    for (const path of Object.values(index)) earlier.delete(path);
    for (const path of earlier) rmSync(join(publicFolder, path), { force: true });
}
