import { Canvas, type Colour, colour, mix } from './Canvas';
import { createDice, createNoise } from './noise';

const WIDTH = 320;
const HEIGHT = 200;
const MIST = colour('d8d3b4');

/** The rows of hills, the farthest first: top edge, steepness and colour. */
const HILLS: readonly { top: number; swing: number; width: number; ink: Colour }[] = [
    { top: 96, swing: 38, width: 50, ink: colour('7fa9a6') },
    { top: 108, swing: 30, width: 40, ink: colour('5b8f86') },
    { top: 128, swing: 20, width: 80, ink: colour('3f7560') },
    { top: 152, swing: 16, width: 64, ink: colour('2c5a45') },
];

/**
 * Paints hills in the evening. The game stretches the picture to any screen, so it has no shapes that this would spoil.
 */
export function paintLoadingPicture(): Canvas {
    const dice = createDice(81);
    const [dusk, glow] = [colour('35597a'), colour('f4cf93')];
    const canvas = new Canvas(WIDTH, HEIGHT).fill((_, y) => mix(dusk, glow, Math.min(1, (y / 92) ** 1.6)));
    for (let i = 0; i < 60; i++) canvas.dab(dice() * WIDTH, dice() * 45, colour('fff6dc', 60 + dice() * 150));
    for (const [row, { top, swing, width, ink }] of HILLS.entries()) {
        const shape = createNoise(82 + row, 32);
        for (let x = 0; x < WIDTH; x++) {
            // The nearer a hill, the larger the trees along its ridge.
            const trees = row === 0 ? 0 : Math.abs(Math.sin(x / (row + 1) + shape(x / 9, 3) * 5)) * row * 2.2;
            const ridge = Math.floor(top - swing * shape(x / width, 0) - trees);
            for (let y = ridge; y < HEIGHT; y++) canvas.set(x, y, mix(ink, MIST, Math.max(0, (y - top) / 90)));
        }
    }
    return canvas;
}
