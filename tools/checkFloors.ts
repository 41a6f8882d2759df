import { readModules, resolveImport } from './moduleGraph';

// Part of `npm run lint`. Biome's rule sees only the text of an import, and "../windows/…" or "../ui/…" may as well name
// a room as a floor; this check resolves the path. Tests are free: they set the stage from any floor.

/** From the ground up. */
const FLOORS = [
    ['core', 'platform', 'preferences'],
    ['Loaders', 'Packets'],
    ['worker', 'network'],
    ['db'],
    ['player'],
    ['renderer'],
    ['ui'],
    ['entities'],
    ['effects'],
    ['scene'],
    ['windows'],
    ['controls'],
    ['engine', 'ai'],
    ['mobile'],
    ['launcher', 'offline', 'replay'],
    ['main.ts'],
];
/** Imports nothing of the game, and the game nothing of it. */
const APART = 'touch-test';
const IMPORT = /(?:\bfrom |\bimport ?\(?\s*)'(\.[^']*)'/g;

const getFolder = (path: string) => path.split('/')[0];
const getFloor = (path: string) => FLOORS.findIndex((folders) => folders.includes(getFolder(path)));

function mayImport(from: string, to: string): boolean {
    if (getFolder(from) === APART) return getFolder(to) === APART;
    return getFloor(to) >= 0 && getFloor(to) <= getFloor(from);
}

for (const [path, text] of readModules()) {
    for (const [, id] of text.matchAll(IMPORT)) {
        if (mayImport(path, resolveImport(path, id))) continue;
        console.error(`src/${path}: '${id}' is not on this floor or below (see ARCHITECTURE.md)`);
        process.exitCode = 1;
    }
}
