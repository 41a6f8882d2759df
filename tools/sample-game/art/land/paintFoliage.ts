import { Canvas, type Colour, colour, mix } from '../Canvas';
import { createDice } from '../noise';
import type { TexturePart } from './ModelMesh';

const SIDE = 128;
const LEAVES = 460;
/** The angle from one leaf to the next, which spreads the leaves evenly over the cushion. */
const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));
const SHADE = colour('23493a');

/** The two parts of the texture of which trees are built: round cushions of leaves, seen from above. */
export const FOLIAGE: Readonly<Record<'lit' | 'shaded', TexturePart>> = {
    lit: [0, 0, 0.5, 1],
    shaded: [0.5, 0, 1, 1],
};

/** Paints the leaves from the edge to the middle, because the inner ones lie on top. */
function paintCushion(canvas: Canvas, left: number, greens: readonly Colour[], dice: () => number): void {
    for (let i = 0; i < LEAVES; i++) {
        const inward = i / LEAVES;
        const [angle, far] = [i * GOLDEN_ANGLE, Math.sqrt(1 - inward) * (54 + dice() * 4)];
        const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
        const [x, y] = [left + SIDE / 2 + sin * far, SIDE / 2 + cos * far];
        const size = 3.4 + dice() * 1.8;
        const tone = Math.max(0, Math.min(0.99, inward * 1.1 + dice() * 0.5 - 0.3)) * (greens.length - 1);
        const green = mix(greens[Math.floor(tone)], greens[Math.floor(tone) + 1], tone % 1);
        canvas.disc(x + sin * 1.2, y + cos * 1.2, size, mix(green, SHADE, 0.45));
        canvas.disc(x, y, size - 0.4, green);
    }
}

export function paintFoliage(): Canvas {
    // The colour of transparent pixels shows at the edges of the leaves, so it has to match them.
    const canvas = new Canvas(SIDE * 2, SIDE).fill(() => [SHADE[0], SHADE[1], SHADE[2], 0]);
    const dice = createDice(41);
    paintCushion(canvas, 0, [colour('2f6446'), colour('4b8f4c'), colour('79b955'), colour('a9d766')], dice);
    paintCushion(canvas, SIDE, [colour('2a5740'), colour('3a7548'), colour('549650'), colour('79b456')], dice);
    return canvas;
}
