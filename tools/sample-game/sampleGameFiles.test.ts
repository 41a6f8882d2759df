/*
 * Tests the generated files with the loaders of the game itself. For the shipped files and for the
 * test archive, filesNamedIn picks a reader by the file's ending and returns the paths that the
 * file refers to, which must be in the same set. Two more tests walk over the cells of a map and
 * look for ids or pictures with more than one owner.
 */
import { expect, test } from 'vitest';
import { GAT } from '../../src/Loaders/map/GAT';
import { GND } from '../../src/Loaders/map/GND';
import { RSW } from '../../src/Loaders/map/RSW';
import { RsmModel } from '../../src/Loaders/models/RsmModel';
import { ACT } from '../../src/Loaders/sprites/ACT';
import { SPR } from '../../src/Loaders/sprites/SPR';
import { STR } from '../../src/Loaders/sprites/STR';
import { sampleItems } from './content/sampleItems';
import { sampleSkills } from './content/sampleSkills';
import { sampleMessages } from './messages/sampleMessages';
import { sampleArchiveFiles } from './sampleArchiveFiles';
import { sampleGameFiles } from './sampleGameFiles';
import { sampleSkin } from './skin/sampleSkin';
import { listPictures } from './skin/skinFiles';

type Files = ReadonlyMap<string, Uint8Array>;

/**
 * Built once when the module loads, and shared by the first test and the walking test.
 */
const shippedFiles = sampleGameFiles();
const texture = (name: string) => `data\\texture\\${name}`;
/** The game puts the sound of the weapon in place of this name. */
const WEAPON_SOUND = 'atk';

/**
 * Checks the layers of an action file against its sprite, and returns the paths of its sounds. The
 * sprite must have the same name, but for the ending.
 */
function namesInActions(files: Files, name: string, act: ACT): string[] {
    const sprite = new SPR(files.get(name.replace(/act$/, 'spr')));
    const frames = act.actions.flatMap((action) => action.animations).flatMap((animation) => animation.layers);
    for (const layer of frames) {
        // Palette pictures and true-colour pictures are counted apart, so the type of the layer
        // decides which count limits its index.
        const count = layer.spr_type === SPR.TYPE_PAL ? sprite.indexed_count : sprite.rgba_count;
        expect(layer.index, name).toBeLessThan(count);
    }
    return act.sounds.filter((sound) => sound !== WEAPON_SOUND).map((sound) => `data\\wav\\${sound}`);
}

/** Lists the files that a file refers to, read by the game's own readers. */
function filesNamedIn(files: Files, name: string, bytes: Uint8Array): string[] {
    // The readers take a whole buffer. The copy has one of exactly its own length, even if the
    // bytes are a view into a larger one.
    const buffer = bytes.slice().buffer;
    switch (name.split('.').pop()) {
        case 'act':
            return namesInActions(files, name, new ACT(buffer));
        case 'rsm':
            return new RsmModel(buffer).textures.map(texture);
        case 'gnd':
            return new GND(buffer).textures.map(texture);
        case 'str':
            // The second argument is the folder below "effect":
            // "data\\texture\\effect\\hearthvale\\gold.str" gives "hearthvale\\".
            return new STR(buffer, name.slice(texture('effect\\').length, name.lastIndexOf('\\') + 1)).layers.flatMap(
                (layer) => layer.texname,
            );
        case 'rsw': {
            const { files: parts, models } = new RSW(buffer);
            return [
                `data\\${parts.gnd}`,
                `data\\${parts.gat}`,
                ...models.map((model) => `data\\model\\${model.filename}`),
            ];
        }
        default:
            return [];
    }
}

for (const [title, files] of [
    ['the shipped files', shippedFiles],
    ['the archive', sampleArchiveFiles()],
] as const)
    test(`${title} can be read and hold every file that they name`, () => {
        const named = [...files].flatMap(([name, bytes]) => filesNamedIn(files, name, bytes));
        // Without this, a set in which no names were found would pass the next check.
        expect(named.length).toBeGreaterThan(0);
        // Comparing with an empty list makes a failure show the missing names, each of them once.
        expect([...new Set(named)].filter((name) => !files.has(name))).toEqual([]);
    });

test('one can walk from the middle of the training field to the door of the hut', () => {
    const { cells, width } = new GAT(shippedFiles.get('data\\new_zone01.gat')!.slice().buffer);
    // A cell takes five places in the list, and the last of them holds its flags.
    const isOpen = (cell: number) => (cells[cell * 5 + 4] & GAT.TYPE.WALKABLE) !== 0;
    // Cells are numbered row by row, so the door at x 55, y 57 is 57 * width + 55. The start
    // expects a square map of even width.
    const [start, door] = [(width / 2) * width + width / 2, 57 * width + 55];
    const reached = new Set([start]);
    // A Set also visits what is added during the loop, and ignores what it already has. So this
    // spreads from cell to cell until no new open one is found.
    for (const cell of reached)
        for (const next of [cell + 1, cell - 1, cell + width, cell - width]) if (isOpen(next)) reached.add(next);
    // The start is in the set from the beginning, so whether it is open has to be asked
    // separately.
    expect([isOpen(start), reached.has(door)]).toEqual([true, true]);
});

// writeMessages quietly takes the first of two texts for an id, so a clash between subjects shows
// up here.
test('no message, picture, item or skill is given twice', () => {
    const owners = new Map<string, string[]>();
    const note = (thing: string, owner: string) => owners.set(thing, [...(owners.get(thing) ?? []), owner]);
    for (const [subject, messages] of Object.entries(sampleMessages))
        for (const id of Object.keys(messages)) note(`message ${id}`, subject);
    // One row can stand for several pictures, so the names are spread out first. Lower case makes
    // names that differ only in case count as the same.
    for (const [subject, table] of Object.entries(sampleSkin))
        for (const picture of table.flatMap(([name]) => listPictures(name))) note(picture.toLowerCase(), subject);
    for (const [id, name] of sampleItems) note(`item ${id}`, name);
    for (const [id, key] of sampleSkills) note(`skill ${id}`, key);
    const twice = [...owners].filter(([, subjects]) => subjects.length > 1);
    expect(twice.map(([thing, subjects]) => `${thing}: ${subjects.join(', ')}`)).toEqual([]);
});
