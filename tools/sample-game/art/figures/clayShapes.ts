/*
 * Provides colours and ball shapes for small clay signs. The shapes are plain lists of balls
 * around the origin, which callers move with shift and join with others before drawing.
 */
import type { Triple } from '../../writers/writeRsw';
import type { Ramp } from './createPalette';
import { type Ball, limb, move } from './drawFigure';

/**
 * Each number is a row of CLAY_COLOURS, so both must keep the same order. GOLD in its middle tone
 * is palette entry 1 + 3 * 5 + 2 = 18.
 */
export const [GLOVE, RED, STEEL, GOLD, BLUE, WOOD, INK, GREEN, PINK] = [0, 1, 2, 3, 4, 5, 6, 7, 8];

/** The colours of pointers and emotions. */
export const CLAY_COLOURS: readonly Ramp[] = [
    ['4b3d55', 'b7a9bb', 'e3d9de', 'fbf6f2', 'ffffff'],
    ['5e1f2b', '97303a', 'd4483f', 'f07a57', 'ffb08a'],
    ['35394f', '6d7891', 'a3b3c4', 'd5e2e8', 'ffffff'],
    ['6b3d1e', 'b8792a', 'eab23f', 'fbd96f', 'fff4bd'],
    ['1f3560', '35609a', '4f95cf', '85c4ea', 'd2f0fb'],
    ['3b2420', '643b2a', '8f5b38', 'b67f4e', 'd9a972'],
    ['2a2033', '2a2033', '3d3048', '57466a', '57466a'],
    ['1e4a38', '2f7550', '55a758', '93cf6a', 'd2efa0'],
    ['7a2455', 'b93f7d', 'ee6f9c', 'fba3b8', 'ffd9de'],
];

/** An arc of balls around the origin, from one angle to another; 0 is to the right, 90 up. */
export function arc(radius: number, from: number, to: number, thick: number, colour: number, thickEnd = thick): Ball[] {
    // 57 degrees are about one radian, so there is roughly one step per pixel of the arc: radius 4
    // from 170 to -70 gives 17 steps and 18 balls. The angles must differ and the radius be above
    // 0, because steps is a divisor below.
    const steps = Math.ceil((Math.abs(to - from) / 57) * radius);
    return Array.from({ length: steps + 1 }, (_, i) => {
        const angle = ((from + ((to - from) * i) / steps) * Math.PI) / 180;
        const at: Triple = [Math.cos(angle) * radius, Math.sin(angle) * radius, 0];
        return { at, radius: thick + ((thickEnd - thick) * i) / steps, colour };
    });
}

export const shift = (balls: readonly Ball[], by: Triple): Ball[] =>
    balls.map((ball) => ({ ...ball, at: move(ball.at, by) }));

/** A gloved right hand seen from its back, fingers up. Each of the four fingers is stretched by 0 (fist) to 1. */
export function modelGlove(fingers: readonly [number, number, number, number], thumb = 0.4): Ball[] {
    const balls = [
        ...limb([-3, -1, 0], [3, -1, 0], 4, 4, GLOVE),
        ...limb([-2.5, -5, 0], [2.5, -5, 0], 3.6, 3.6, GLOVE),
        ...limb([-3.4, -9.5, 0], [3.4, -9.5, 0], 2.6, 2.6, RED),
    ];
    for (const [i, stretched] of fingers.entries()) {
        const x = -4.6 + i * 3.1;
        const length = [8, 9, 8, 6][i] * stretched;
        // Outer fingers lean outward as they stretch: the first one, fully stretched, ends 8 *
        // 0.21 = 1.68 further left. At 0 a stub half a pixel long remains as a knuckle.
        const spread = (i - 1.5) * 0.14 * stretched;
        balls.push(...limb([x, 2, 1.5], [x + length * spread, 2.5 + length, 1.5], 2.3, 1.9, GLOVE));
    }
    // A larger thumb value moves the tip out and up; 0.4 puts it at (-7, 0.2).
    balls.push(...limb([-5, -4, 2], [-5 - thumb * 5, -1 + thumb * 3, 2], 2.3, 1.9, GLOVE));
    return balls;
}
