/*
 * Holds the novice's actions as lists of poses with their timing. Most poses are written out in
 * degrees, but the walk is calculated from a sine wave and the fighting stance from the height of
 * the hips. NOVICE_MOVES puts them together, and its index is the action's number, so a new entry
 * in the middle would shift the later ones.
 */
import type { NovicePose } from './noviceFigure';

export interface NoviceMove {
    readonly poses: readonly NovicePose[];
    readonly delayMs: number;
    /** The frame on which the weapon sounds. */
    readonly hitFrame?: number;
    readonly eyes?: 'open' | 'shut';
}

const STAND: NovicePose = {
    left: { leg: { swing: 0 }, arm: { swing: 2 } },
    right: { leg: { swing: 0 }, arm: { swing: 2 } },
};

/**
 * One full cycle in eight steps; a ninth pose would equal the first, so the walk loops without a
 * jump. At step 2 the swing is 34, which sets the left leg to 40, the right to -28 and the left
 * arm to -37.4, against its leg.
 */
const STRIDE: readonly NovicePose[] = Array.from({ length: 8 }, (_, i) => {
    const phase = (i / 8) * 2 * Math.PI;
    const swing = Math.sin(phase) * 34;
    // Bends a knee from 12 up to 52 degrees while its leg passes forward under the body; the right
    // leg does so half a cycle after the left.
    const lifted = (angle: number) => 12 + 40 * Math.max(0, Math.cos(angle));
    return {
        hips: Math.abs(Math.cos(phase)) * 1.6 - 1,
        lean: 6,
        twist: Math.sin(phase) * 7,
        left: { leg: { swing: swing + 6, knee: lifted(phase) }, arm: { swing: -swing * 1.1, elbow: 35 } },
        right: { leg: { swing: 6 - swing, knee: lifted(phase + Math.PI) }, arm: { swing: swing * 1.1, elbow: 35 } },
    };
});

const SIT: NovicePose = {
    hips: -13.5,
    lean: -4,
    left: { leg: { swing: 82, knee: -4 }, arm: { swing: 38, lift: 16, elbow: 22 } },
    right: { leg: { swing: 82, knee: -4 }, arm: { swing: 38, lift: 16, elbow: 22 } },
};

const BEND: NovicePose = {
    hips: -4,
    lean: 32,
    left: { leg: { swing: 40, knee: 62 }, arm: { swing: 20 } },
    right: { leg: { swing: 18, knee: 52 }, arm: { swing: 62, elbow: 5 } },
};

const REACH_DOWN: NovicePose = {
    hips: -7,
    lean: 46,
    left: { leg: { swing: 60, knee: 92 }, arm: { swing: 12, elbow: 50 } },
    right: { leg: { swing: 22, knee: 84 }, arm: { swing: 68, elbow: 0 } },
};

/**
 * Each unit that the hips sink bends the knees by 6 degrees more and the elbows by 4 less:
 * guard(-1) has a left knee of 32 and a left elbow of 58.
 */
const guard = (hips: number): NovicePose => ({
    hips,
    lean: 8,
    twist: -14,
    left: { leg: { swing: 26, knee: 26 - hips * 6 }, arm: { swing: 48, elbow: 62 + hips * 4 } },
    right: { leg: { swing: -16, knee: 14 - hips * 6 }, arm: { swing: 26, elbow: 88 + hips * 4 } },
});

const WIND_UP: NovicePose = {
    hips: -2,
    lean: -6,
    twist: 34,
    left: { leg: { swing: 24, knee: 24 }, arm: { swing: 60, elbow: 30 } },
    right: { leg: { swing: -14, knee: 20 }, arm: { swing: -62, lift: 30, elbow: 74 } },
};

const STRIKE: NovicePose = {
    hips: -3,
    lean: 18,
    twist: -36,
    left: { leg: { swing: 42, knee: 40 }, arm: { swing: -30, elbow: 60 } },
    right: { leg: { swing: -34, knee: 6 }, arm: { swing: 104, lift: 4, elbow: -4 } },
};

const FLINCH: NovicePose = {
    hips: -1,
    lean: -20,
    left: { leg: { swing: 14, knee: 12 }, arm: { swing: 44, lift: 46, elbow: 40 } },
    right: { leg: { swing: -8, knee: 16 }, arm: { swing: 30, lift: 52, elbow: 46 } },
};

/**
 * Keeps the limbs and the lean of FLINCH, so a change there also changes the fall.
 */
const FALL: NovicePose = { ...FLINCH, hips: -3, fallen: 42 };

const LIE: NovicePose = {
    left: { leg: { swing: 4, knee: 4 }, arm: { swing: 0, lift: 56, elbow: 0 } },
    right: { leg: { swing: 18, knee: 34 }, arm: { swing: 0, lift: 40, elbow: 0 } },
    fallen: 86,
};

const PRAY: NovicePose = {
    hips: -1,
    lean: -4,
    left: { leg: { swing: 8, knee: 10 }, arm: { swing: 92, lift: -14, elbow: 58 } },
    right: { leg: { swing: -6, knee: 8 }, arm: { swing: 92, lift: -14, elbow: 58 } },
};

/**
 * Doubled poses are held for 180 ms. Counted from 0, hitFrame 3 is the first STRIKE, 270 ms after
 * the start, and it has to move along when poses are added before it.
 */
const PUNCH: NoviceMove = {
    poses: [guard(0), WIND_UP, WIND_UP, STRIKE, STRIKE, guard(-1)],
    delayMs: 90,
    hitFrame: 3,
};

/** The player's actions in the order of their numbers. */
export const NOVICE_MOVES: readonly NoviceMove[] = [
    { poses: [STAND, STAND, STAND], delayMs: 150 }, // standing: one for each way the head can turn
    { poses: STRIDE, delayMs: 75 },
    { poses: [SIT, SIT, SIT], delayMs: 150 },
    { poses: [BEND, REACH_DOWN, BEND], delayMs: 120 },
    { poses: [guard(0), guard(-0.8), guard(-1.6), guard(-0.8)], delayMs: 150 },
    PUNCH,
    { poses: [FLINCH, FLINCH, guard(0)], delayMs: 100, eyes: 'shut' },
    { poses: [FLINCH], delayMs: 150, eyes: 'shut' },
    { poses: [FALL, LIE], delayMs: 220, eyes: 'shut' },
    { poses: [FLINCH], delayMs: 150, eyes: 'shut' },
    PUNCH,
    PUNCH,
    { poses: [guard(0), PRAY, PRAY, PRAY], delayMs: 120 },
];
