/*
 * Turns a pose given in joint angles into the coloured balls of a novice's body. poseNovice sets
 * the hip height first; poseLeg hangs the legs from there, while dressTorso and poseArm send their
 * points through its chest function, so that twist and lean move only the upper part. The fall is
 * laid over all of it last. The head comes back just as a position, for a model made elsewhere.
 */
import type { Triple } from '../../writers/writeRsw';
import type { Ramp } from './createPalette';
import { type Ball, limb, move, turnX, turnY } from './drawFigure';

/**
 * Row numbers of NOVICE_COLOURS, so the two lists must keep the same order.
 */
export const [SKIN, HAIR, TUNIC, SCARF, TROUSERS, LEATHER, EYE, WHITE, BLUSH] = [0, 1, 2, 3, 4, 5, 6, 7, 8];

export const NOVICE_COLOURS: readonly Ramp[] = [
    ['7a3f36', 'dc9a78', 'f3ba96', 'fbd3b0', 'ffe6cc'],
    ['4a2326', '7d3b2c', 'b35c32', 'd98544', 'f3b568'],
    ['1f3b45', '2f6268', '45908a', '6fb7a1', 'a4d9bd'],
    ['5e1f2b', '97303a', 'cf4a44', 'ea7657', 'f9a87c'],
    ['372a3e', '55425a', '7a6177', '9a8292', 'baa5ad'],
    ['3b2420', '643b2a', '8f5b38', 'b67f4e', 'd9a972'],
    ['2a1a2b', '2a1a2b', '3f2740', '5b3a58', '7a5375'],
    ['8b8299', 'c5bdca', 'ece6ea', 'ffffff', 'ffffff'],
    ['dc9a78', 'f2a387', 'f2a387', 'f7b597', 'f7b597'],
];

export interface LegPose {
    /** Degrees that the thigh swings forward, and the shin back from there. */
    readonly swing: number;
    readonly knee?: number;
}

export interface ArmPose {
    /** Degrees that the arm swings forward, lifts sideways and bends at the elbow. */
    readonly swing: number;
    readonly lift?: number;
    readonly elbow?: number;
}

/** A pose of the novice. Left and right are the novice's own. */
export interface NovicePose {
    readonly hips?: number;
    readonly lean?: number;
    readonly twist?: number;
    readonly left: { readonly leg: LegPose; readonly arm: ArmPose };
    readonly right: { readonly leg: LegPose; readonly arm: ArmPose };
    /** Degrees that the whole figure has fallen on its back. */
    readonly fallen?: number;
}

interface PosedNovice {
    readonly body: readonly Ball[];
    /** Position of the middle of the head. */
    readonly head: Triple;
}

const STANDING_HIPS = 19;
const SHOULDERS = 15.5;
const HEAD = 30;

/**
 * Side is 1 for the left and -1 for the right. The shin hangs at swing minus knee, so equal angles
 * leave it upright, and the foot follows only 0.7 of that tilt. With all angles at zero the ankle
 * is at 19 - 8.5 - 7.5 = 3.
 */
function poseLeg(side: number, { swing, knee = 0 }: LegPose, hips: Triple): Ball[] {
    const hip = move(hips, [side * 4.2, 0, 0]);
    const joint = move(hip, turnX([0, -8.5, 0], -swing));
    const ankle = move(joint, turnX([0, -7.5, 0], knee - swing));
    const toe = move(ankle, turnX([0, -0.6, 4.6], (knee - swing) * 0.7));
    return [
        ...limb(hip, joint, 5, 4.2, TROUSERS),
        ...limb(joint, ankle, 3.9, 3.5, LEATHER),
        ...limb(ankle, toe, 3.5, 3.1, LEATHER),
    ];
}

function poseArm(side: number, { swing, lift = 12, elbow = 15 }: ArmPose, chest: (point: Triple) => Triple): Ball[] {
    // The shift outward grows with how far a part hangs down: at the default 12 degrees, an upper
    // arm straight down goes 7 * sin 12 = 1.5 outward.
    const sideways = (point: Triple): Triple => {
        const radians = (lift * Math.PI) / 180;
        return [side * -point[1] * Math.sin(radians), point[1] * Math.cos(radians), point[2]];
    };
    const shoulder: Triple = [side * 7.6, SHOULDERS - 1.2, 0];
    const joint = move(shoulder, sideways(turnX([0, -7, 0], -swing)));
    const hand = move(joint, sideways(turnX([0, -6.8, 0], -swing - elbow)));
    return [
        ...limb(chest(shoulder), chest(joint), 3.7, 3.3, WHITE),
        ...limb(chest(joint), chest(hand), 2.9, 2.6, SKIN),
        { at: chest(hand), radius: 3.2, colour: SKIN },
    ];
}

function dressTorso(chest: (point: Triple) => Triple): Ball[] {
    const balls = [
        ...limb(chest([0, 1, 0]), chest([0, 12, 0]), 7.6, 6.8, TUNIC),
        ...limb(chest([-3.5, 12.5, 0]), chest([3.5, 12.5, 0]), 5.2, 5.2, TUNIC),
    ];
    // Steps of 15 degrees put the balls of the belt 1.8 apart, less than their diameter of 3, so
    // the ring closes.
    for (let degrees = 0; degrees < 360; degrees += 15) {
        balls.push({ at: chest(turnY([0, -2.2, 6.6], degrees)), radius: 3.1, colour: TUNIC });
        balls.push({ at: chest(turnY([0, 3.4, 6.9], degrees)), radius: 1.5, colour: LEATHER });
        balls.push({ at: chest(turnY([0, 17, 4.4], degrees)), radius: 2.9, colour: SCARF });
    }
    balls.push({ at: chest([0, 3.4, 8]), radius: 1.7, colour: WHITE });
    balls.push(...limb(chest([3, 16, -6]), chest([5, 7, -10.5]), 2.6, 3.2, SCARF));
    balls.push(...limb(chest([-8.6, 3, 1]), chest([-8.6, 0, 1]), 3.2, 3.4, LEATHER));
    return balls;
}

export function poseNovice(pose: NovicePose): PosedNovice {
    const { hips = 0, lean = 0, twist = 0, fallen = 0 } = pose;
    const base: Triple = [0, STANDING_HIPS + hips, 0];
    // Twist comes before lean, so the figure turns around its own spine even when bent.
    const chest = (point: Triple) => move(base, turnX(turnY(point, twist), lean));
    const balls = [
        ...poseLeg(1, pose.left.leg, base),
        ...poseLeg(-1, pose.right.leg, base),
        ...dressTorso(chest),
        ...poseArm(1, pose.left.arm, chest),
        ...poseArm(-1, pose.right.arm, chest),
    ];
    // The turn is around the origin on the ground, which alone would leave the body far behind its
    // place. At 86 degrees it is shifted 6.1 up and 28.7 forward, so it lies across the spot.
    const fall = (point: Triple) => move(turnX(point, -fallen), [0, fallen / 14, fallen / 3]);
    return { body: balls.map((ball) => ({ ...ball, at: fall(ball.at) })), head: fall(chest([0, HEAD, 1])) };
}
