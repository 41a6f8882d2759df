/*
 * Paints the small maps of the ground plans and the map of the world. For a plan, each pixel is
 * turned back into a place in cells and coloured by groundAt; the models are then drawn on top in
 * list order. North is at the top while y grows northwards, so both steps flip y.
 */
import type { Painter } from '../../skin/painters/Painter';
import { type Colour, colour, mix } from '../Canvas';
import { createNoise } from '../noise';
import type { GroundPlan } from './GroundPlan';

const [GRASS, HILL, WOOD, EARTH, WATER] = ['79b35c', 'b5d178', '3f7448', 'dcc08a', '5aa3d6'].map((hex) => colour(hex));
const [CROWN, TIMBER, DEEP] = ['2f6340', 'a5563c', '2f6ca8'].map((hex) => colour(hex));

function groundAt({ side, border, height, bare, water = -Infinity }: GroundPlan, x: number, y: number): Colour {
    if (Math.min(x, y, side - x, side - y) < border) return WOOD;
    const level = height(x, y);
    // A plan without water has -Infinity here, which no level falls below.
    if (level < water) return WATER;
    return bare(x, y) ? EARTH : mix(GRASS, HILL, Math.min(Math.max(level, 0), 1));
}

/** A map from above, north at the top. */
export const paintMap =
    (plan: GroundPlan): Painter =>
    (canvas) => {
        const { width: size } = canvas;
        // Pixels for each half cell, the unit of the models; ground places are therefore halved
        // again. The canvas has to be square.
        const cell = size / (plan.side * 2);
        canvas.fill((x, y) => groundAt(plan, x / cell / 2, (size - y) / cell / 2));
        for (const { file, x, y, blocks: [across, along] = [1, 1] } of plan.models) {
            const [left, top] = [x * cell, size - y * cell];
            if (file.includes('tree')) canvas.disc(left, top, cell * 1.4, CROWN);
            else
                canvas.rectangle(left - across * cell, top - along * cell, across * cell * 2, along * cell * 2, TIMBER);
        }
    };

/** An island, with the sample's maps in its middle. */
export const paintWorld = (): Painter => (canvas) => {
    const { width, height } = canvas;
    const noise = createNoise(71, 16);
    canvas.fill((x, y) => {
        const fromMiddle = Math.hypot(x / width - 0.5, y / height - 0.5);
        // The noise adds at most 0.2, so the coast lies between 0.3 and 0.5 of the picture from
        // its middle.
        const land = 0.3 - fromMiddle + noise((x / width) * 7, (y / height) * 6) * 0.2;
        if (land < 0) return mix(WATER, DEEP, Math.min(-land * 6, 1));
        return land < 0.02 ? EARTH : mix(HILL, WOOD, noise((x / width) * 14, (y / height) * 12));
    });
};
