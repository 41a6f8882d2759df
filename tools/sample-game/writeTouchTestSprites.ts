import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { BLUE, CLAY_COLOURS, GLOVE, GOLD, GREEN, INK, RED, WOOD } from './art/figures/clayShapes';
import { createPalette } from './art/figures/createPalette';
import { type Ball, drawFigure, limb } from './art/figures/drawFigure';
import { writeSpr } from './writers/writeSpr';

/** A bluebird with a sprig on its head, looking to the right. */
const HERO: readonly Ball[] = [
    { at: [0, 11, 0], radius: 11, colour: BLUE },
    { at: [2, 8, 4], radius: 7.5, colour: GLOVE },
    { at: [0, 15, 9.5], radius: 1.5, colour: INK },
    { at: [7, 15, 6.5], radius: 1.5, colour: INK },
    ...limb([4.5, 12, 9.5], [7, 11, 13], 2, 1, GOLD),
    ...limb([-9, 9, -2], [-14, 14, -3], 3, 2, BLUE),
    ...limb([0, 21, 0], [-2, 25, 0], 1.2, 2, GREEN),
];

/** A straw dummy on a post. */
const TARGET: readonly Ball[] = [
    ...limb([0, 1, 0], [0, 8, 0], 2, 2, WOOD),
    ...limb([-11, 15, 0], [11, 15, 0], 1.5, 1.5, WOOD),
    { at: [0, 13, 0], radius: 7.5, colour: GOLD },
    { at: [0, 14, 5.5], radius: 3.2, colour: RED },
    { at: [0, 23, 0], radius: 4, colour: GOLD },
];

/** Writes the two sprites of the touch test page as plain files, beside a list of where they come from. */
export function writeTouchTestSprites(publicFolder: string): void {
    const folder = join(publicFolder, 'touch-test', 'assets');
    mkdirSync(folder, { recursive: true });
    const sources = Object.entries({ 'radere.spr': HERO, 'drops.spr': TARGET }).map(([filename, figure]) => {
        const file = writeSpr({ indexed: [drawFigure(figure, { yaw: 0 })], palette: createPalette(CLAY_COLOURS) });
        writeFileSync(join(folder, filename), file);
        return { filename, entry: 'drawn by tools/sample-game/writeTouchTestSprites.ts', bytes: file.length };
    });
    writeFileSync(join(folder, 'source.json'), JSON.stringify(sources, null, 4));
}
