/*
 * Models a head or a straw hat as coloured balls around the middle of the head, with y up and the
 * face towards larger z. findHairStyle turns a file number and a sex into a length and a dressing,
 * and modelHead puts the skull, the face and that hair together. The balls carry only colour
 * numbers; headColours supplies the matching ramps, so one model serves all hair colours.
 */
import type { Triple } from '../../writers/writeRsw';
import type { Ramp } from './createPalette';
import { type Ball, limb, turnY } from './drawFigure';
import { BLUSH, EYE, HAIR, NOVICE_COLOURS, SCARF, SKIN, WHITE } from './noviceFigure';

export type Eyes = 'open' | 'shut';

export interface HairStyle {
    /** Length of the hair at the back. */
    readonly length: number;
    readonly dressing: number;
    readonly hasPointedEars: boolean;
}

/** Hair colours by the number of the palette. 0 is the palette in the sprite. */
const HAIR_COLOURS: readonly Ramp[] = [
    NOVICE_COLOURS[HAIR],
    ['6b4a1e', 'b8892f', 'e6bd4f', 'f8dd7f', 'fff4bd'],
    ['3f2a5c', '6c4d96', '9a78c6', 'c0a3e2', 'ead3fa'],
    ['6b2f14', 'b85a1e', 'ec8632', 'f9ad5f', 'ffd2b2'],
    ['1e4a2c', '37753d', '5ca651', '93cf6a', 'd8efb2'],
    ['1c2550', '33468a', '5570bd', '8a9fdd', 'c7cce5'],
    ['5a5668', 'a09db0', 'd2d0dc', 'eeedf3', 'ffffff'],
    ['1c1420', '2e2430', '4a3a44', '6e565a', '9a7a78'],
    ['55121f', '8f2038', 'c73a52', 'df6d7e', 'f7a9ae'],
];
/**
 * The row that headColours appends after the novice's own, so balls of this colour need that
 * palette and not NOVICE_COLOURS alone.
 */
const STRAW = NOVICE_COLOURS.length;

export const HAIR_COLOUR_COUNT = HAIR_COLOURS.length;
/**
 * Swaps the hair ramp in a copy, which leaves the shared table as it is. The straw keeps the
 * yellow ramp 1 whatever the hair colour, which must be from 0 to HAIR_COLOUR_COUNT - 1.
 */
export const headColours = (hairColour: number): Ramp[] => [
    ...NOVICE_COLOURS.with(HAIR, HAIR_COLOURS[hairColour]),
    HAIR_COLOURS[1],
];

const onBothSides = (model: (side: number) => Ball[]) => [-1, 1].flatMap(model);

/** What styles add to the hair: tufts, a tail with a bow, two tails, a knot, a crest, two buns, a plait or a band. */
const DRESSINGS: readonly (() => Ball[])[] = [
    () => [...limb([1, 13, -2], [7, 20, -4], 3, 0.9, HAIR), ...limb([-2, 13, -3], [-3, 19, -8], 3.4, 0.9, HAIR)],
    () => [
        ...limb([0, 9, -16], [0, -9, -19.5], 5.2, 2, HAIR),
        ...onBothSides((side) => limb([0, 10.5, -15], [side * 6, 13, -16], 1.8, 3, SCARF)),
    ],
    () => onBothSides((side) => limb([side * 14, 7, -5], [side * 18, -10, -5], 4.4, 1.6, HAIR)),
    () => [{ at: [0, 17.5, -5], radius: 5.4, colour: HAIR }],
    () => [-9, -3, 3, 9].flatMap((x) => limb([x * 0.7, 12, -1], [x * 1.5, 22 - Math.abs(x) / 2, -2], 4, 0.9, HAIR)),
    () => onBothSides((side) => [{ at: [side * 12, 13, -4], radius: 5.2, colour: HAIR }]),
    () =>
        [0, 1, 2, 3].map((i) => ({ at: [12 - i * 0.6, -5 - i * 4, 1 + i * 1.6], radius: 3.6 - i * 0.4, colour: HAIR })),
    () => Array.from({ length: 60 }, (_, i) => ({ at: turnY([0, 8.5, 12.6], i * 6), radius: 1.6, colour: SCARF })),
];
const LENGTHS = [-9.5, -13, -18];

/** The style of a head's file, for sex 0 (female) or 1. File 2 is the one that new characters begin with. */
export function findHairStyle(file: number, sex: number, hasPointedEars = false): HairStyle {
    // With 3 lengths and 8 dressings, 24 files in a row get different pairs. File 2 of sex 0 gives
    // 25, so length -13 and the tail with a bow; sex 1 gives 24, so -9.5 and the tufts. The 23
    // keeps file 0 of sex 1 from a negative index.
    const turn = file + 23 - sex;
    return { length: LENGTHS[turn % LENGTHS.length], dressing: turn % DRESSINGS.length, hasPointedEars };
}

const SKULL = 12.6;

/**
 * Finds the skin in front of x and y and sinks the point by depth; a negative depth brings it
 * forward. At 4.7, -2 the skin is at 11.5, so an eye ball sunk by 1.4 with radius 1.85 still
 * stands out by 0.45. Outside the skull's outline the root is NaN.
 */
const onFace = (x: number, y: number, depth: number): Triple => [x, y, Math.sqrt(SKULL ** 2 - x * x - y * y) - depth];

function drawFace(eyes: Eyes): Ball[] {
    const face: Ball[] = [];
    for (const side of [-1, 1]) {
        if (eyes === 'open') {
            for (const y of [-0.6, -2, -3.6])
                face.push({ at: onFace(side * 4.7, y, 1.4), radius: 1.85, colour: EYE, tone: 1 });
            face.push({ at: onFace(side * 4.7 - 0.3, -0.4, -0.2), radius: 0.72, colour: WHITE, tone: 4 });
        } else {
            for (const x of [3, 4, 5, 6, 7])
                face.push({ at: onFace(side * x, -2.5, 0.4), radius: 0.9, colour: EYE, tone: 1 });
        }
        face.push({ at: onFace(side * 7.6, -5.4, 1.3), radius: 2, colour: BLUSH, tone: 2 });
        face.push({ at: [side * 12.4, -2.6, -0.5], radius: 2.6, colour: SKIN });
    }
    return face;
}

function growHair({ length, dressing, hasPointedEars }: HairStyle): Ball[] {
    // The cap is larger than the skull but set up and back, so the skin shows in front.
    const hair: Ball[] = [{ at: [0, 2.6, -2.4], radius: 13.6, colour: HAIR }];
    const lock = (from: Triple, to: Triple, thick: number) => hair.push(...limb(from, to, thick, 0.9, HAIR));
    // The tips of the fringe lie on a sphere of 13.8, just outside the skull. The lower bound of 0
    // keeps a tip beyond that sphere from becoming NaN.
    for (const [x, y] of [
        [-10, -1],
        [-6, 3.6],
        [-1.5, 2.4],
        [3, 4.4],
        [7, 3],
        [10.5, -1.5],
    ] as const)
        lock([x * 0.6 + 1, 10.4, 5.6], [x, y, Math.sqrt(Math.max(0, 13.8 ** 2 - x * x - y * y))], 3.6);
    // Angle 180 is the back of the head, so these locks leave the face free.
    for (let degrees = 100; degrees <= 260; degrees += 32)
        lock(turnY([0, 0, 10], degrees), turnY([0, length, 13.5], degrees), 5);
    hair.push(...DRESSINGS[dressing]());
    if (hasPointedEars) {
        hair.push(...onBothSides((side) => limb([side * 8, 11, 0], [side * 13, 22, 0], 5.4, 1, HAIR)));
        hair.push(...onBothSides((side) => limb([side * 8.6, 13.5, 3.6], [side * 12, 19, 1.8], 2.4, 0.8, BLUSH)));
    }
    return hair;
}

/** Models a head around its own middle. */
export function modelHead(hair: HairStyle, eyes: Eyes): Ball[] {
    return [{ at: [0, 0, 0], radius: SKULL, colour: SKIN }, ...drawFace(eyes), ...growHair(hair)];
}

/** A hat with a brim and a band, around the middle of the head that wears it. */
export function modelStrawHat(): Ball[] {
    const hat: Ball[] = [{ at: [0, 13, -1], radius: 7.5, colour: STRAW }];
    for (let degrees = 0; degrees < 360; degrees += 6) {
        // The brim sinks outward, from 10.6 at reach 12 to 9.4 at 18.
        for (const reach of [12, 14, 16, 18])
            hat.push({ at: turnY([0, 13 - reach / 5, reach], degrees), radius: 1.8, colour: STRAW });
        hat.push({ at: turnY([0, 12.6, 9.6], degrees), radius: 1.8, colour: SCARF });
        hat.push({ at: turnY([0, 15.5, 5], degrees), radius: 5, colour: STRAW });
    }
    return hat;
}
