/*
 * Draws the thistleback, a round monster, in all its movements. A pose is a few numbers:
 * modelThistleback builds the balls from its eyes and bristle, and poseThistleback then tilts,
 * stretches and moves them. drawThistleback draws each pose in five directions, keeps the pictures
 * for poses that come again, and lets SpriteBook mirror the rest. The order of MOVES and then
 * PERFORMANCES decides the action numbers.
 */
import type { ActionLayer } from '../../writers/writeAct';
import type { Triple } from '../../writers/writeRsw';
import { createPalette, type Ramp } from './createPalette';
import { type Ball, drawFigure, limb, move, turnX, turnY } from './drawFigure';
import { SpriteBook, type SpriteFiles } from './SpriteBook';

export const QUILL = 1;
/**
 * Together with QUILL these are the rows of THISTLEBACK_COLOURS, so both must keep the same order.
 */
const [FUR, PAW, EYE, BLOSSOM, WHITE] = [0, 2, 3, 4, 5];

export const THISTLEBACK_COLOURS: readonly Ramp[] = [
    ['6b4636', 'c9a06f', 'efd3a0', 'fbe9c4', 'fff8e2'],
    ['27304f', '3d4f7c', '5b7fae', '8ab2cf', 'c4e0e6'],
    ['5a2f35', '9d5a55', 'cf8577', 'e9ab95', 'f9cdb5'],
    ['22182b', '22182b', '3c2a45', '3c2a45', '3c2a45'],
    ['7a2455', 'b93f7d', 'e36a9b', 'f79cb6', 'ffd0d6'],
    ['ffffff', 'ffffff', 'ffffff', 'ffffff', 'ffffff'],
];

interface ThistlePose {
    /** Height of the hop. */
    readonly hop?: number;
    /** How the body is stretched: above 1 it is higher, below 1 it is squashed. */
    readonly stretch?: number;
    /**
     * Pixels along the direction in which it looks; negative values draw it back.
     */
    readonly forward?: number;
    /**
     * Degrees around the body's middle: positive values tip it nose down, and -90 lays it on its
     * back.
     */
    readonly tilt?: number;
    readonly eyes?: 'open' | 'shut';
    /**
     * Makes the quills longer, and so the coat larger.
     */
    readonly bristle?: number;
}

const ROUND = 12;

function growQuills(bristle: number): Ball[] {
    const quills: Ball[] = [];
    for (const [row, count, lift] of [
        [0, 1, 88],
        [1, 7, 58],
        [2, 9, 28],
        [3, 9, 0],
        [4, 7, -26],
    ] as const)
        for (let i = 0; i < count; i++) {
            // 0 would be the face and 180 the back. Rows run from 75 to 285, which leaves the face
            // free, and odd rows are moved by 0.08 of a step so that quills don't line up. A
            // single quill takes 180, which also avoids dividing by 0.
            const around = count === 1 ? 180 : 75 + (210 * (i + (row % 2) * 0.08)) / (count - 1);
            const outward = turnY(turnX([0, 0, 1], -lift), around);
            // Bends the tips up and back, away from the straight line out of the body.
            const bent = move(outward, [0, 0.25, -0.3]);
            // Starts at 9, inside the body of radius 12, so that no gap shows at the root.
            quills.push(...limb(move([0, 1, -1], outward, 9), move([0, 1, -1], bent, 16 + bristle), 3.4, 0.7, QUILL));
        }
    return quills;
}

function modelThistleback({ eyes = 'open', bristle = 0 }: ThistlePose): Ball[] {
    // The second ball lies higher and further back than the first. So the coat covers the top and
    // back, while the fur stays in front at the face: 12 against 10.2 in z.
    const balls: Ball[] = [
        { at: [0, 0, 0], radius: ROUND, colour: FUR },
        { at: [0, 1.5, -2], radius: ROUND + 0.2, colour: QUILL },
        ...limb([0, -2.5, 10], [0, -2, 13.5], 3.6, 2.2, FUR),
        { at: [0, -1, 15.4], radius: 1.7, colour: EYE, tone: 2 },
        ...growQuills(bristle),
    ];
    for (const side of [-1, 1]) {
        balls.push(...limb([side * 5.5, -10, 3], [side * 5.8, -11.5, 6], 3.2, 2.8, PAW));
        balls.push({ at: [side * 8, 8, 5.5], radius: 3.2, colour: PAW });
        balls.push({ at: [side * 7.4, -3.6, 8.2], radius: 1.8, colour: BLOSSOM, tone: 3 });
        if (eyes === 'open') {
            for (const y of [0.4, 1.8]) balls.push({ at: [side * 4.9, y, 10.2], radius: 1.9, colour: EYE, tone: 1 });
            // The 0.6 isn't multiplied by side, so the glint lies on the same side of both eyes,
            // as it would from one light.
            balls.push({ at: [side * 4.9 - 0.6, 2.4, 12.2], radius: 0.8, colour: WHITE });
        } else {
            // Four small balls in a row make a closed lid.
            for (const x of [3.4, 4.4, 5.4, 6.4])
                balls.push({ at: [side * x, 0.6, 10.6], radius: 0.9, colour: EYE, tone: 1 });
        }
    }
    // Five petals, 72 degrees apart, lie in a flat ring; the ball after the loop is their middle.
    for (let degrees = 0; degrees < 360; degrees += 72)
        balls.push({ at: move([3, 15, 2], turnY([0, 0, 2.9], degrees)), radius: 2.3, colour: BLOSSOM });
    balls.push({ at: [3, 16.4, 2.2], radius: 1.7, colour: FUR, tone: 3 });
    return balls;
}

function poseThistleback(pose: ThistlePose): Ball[] {
    const { hop = 0, stretch = 1, forward = 0, tilt = 0 } = pose;
    // Tilting comes first, around the body's middle, and the stretch then works from the ground,
    // 13 below it. Width and depth shrink by the root of what the height gains, so the volume
    // spanned stays the same: with stretch 0.7 the places spread by about 1.2. The radius of a
    // ball isn't changed. With stretch 1.04 and hop 8 the middle lies at 13 * 1.04 + 8 = 21.52.
    const place = (at: Triple): Triple => {
        const [x, y, z] = turnX(at, tilt);
        return [x / Math.sqrt(stretch), (y + 13) * stretch + hop, z / Math.sqrt(stretch) + forward];
    };
    return modelThistleback(pose).map((ball) => ({ ...ball, at: place(ball.at) }));
}

interface ThistleMove {
    readonly poses: readonly ThistlePose[];
    readonly delayMs: number;
    /**
     * A place in SOUNDS, or SILENT.
     */
    readonly sound: number;
    /**
     * The index of the pose at which the sound starts.
     */
    readonly soundFrame: number;
}

const SOUNDS = ['thistle_hop.wav', 'thistle_attack.wav', 'thistle_hurt.wav', 'thistle_die.wav'];
const SILENT = -1;

/** The movements in the order in which the game numbers those of monsters: stand, walk, attack, be hurt, die. */
const MOVES: readonly ThistleMove[] = [
    {
        poses: [{}, { stretch: 0.96 }, { stretch: 0.92 }, { stretch: 0.96 }],
        delayMs: 220,
        sound: SILENT,
        soundFrame: 0,
    },
    {
        poses: [
            { stretch: 0.86 },
            { stretch: 1.1, hop: 4 },
            { stretch: 1.04, hop: 8, tilt: 6 },
            { hop: 8, tilt: 10 },
            { stretch: 1.06, hop: 3, tilt: 6 },
            { stretch: 0.84 },
        ],
        delayMs: 90,
        sound: 0,
        soundFrame: 1,
    },
    {
        poses: [
            { stretch: 0.82, forward: -4, bristle: 2 },
            { stretch: 1.1, hop: 7, forward: 4, tilt: 30, bristle: 3 },
            { hop: 8, forward: 11, tilt: 62, bristle: 5 },
            { stretch: 0.88, hop: 2, forward: 8, tilt: 26, bristle: 4 },
            {},
        ],
        delayMs: 95,
        sound: 1,
        soundFrame: 2,
    },
    {
        poses: [
            { stretch: 0.8, forward: -4, tilt: -18, eyes: 'shut', bristle: 3 },
            { stretch: 0.92, forward: -2, tilt: -8, eyes: 'shut', bristle: 1 },
        ],
        delayMs: 110,
        sound: 2,
        soundFrame: 0,
    },
    {
        poses: [
            { hop: 6, tilt: -40, eyes: 'shut', bristle: 3 },
            { hop: 3, tilt: -90, eyes: 'shut' },
            { stretch: 0.78, tilt: -105, eyes: 'shut' },
            { stretch: 0.7, tilt: -105, eyes: 'shut' },
        ],
        delayMs: 130,
        sound: 3,
        soundFrame: 0,
    },
];

/** Movements that only a tame thistleback has: it hops and tumbles. */
const PERFORMANCES = [MOVES[2], MOVES[1], MOVES[2], MOVES[1]];

/** A round meadow creature with a coat of thistle quills and a blossom. */
export function drawThistleback(): SpriteFiles {
    const book = new SpriteBook(createPalette(THISTLEBACK_COLOURS), SOUNDS);
    const drawn = new Map<string, ActionLayer>();
    const drawPose = (pose: ThistlePose, direction: number): ActionLayer => {
        // Equal poses share a picture even across movements: the first standing pose and the last
        // of the attack are both {}.
        const key = `${direction} ${JSON.stringify(pose)}`;
        const layer = drawn.get(key) ?? book.addPicture(drawFigure(poseThistleback(pose), { yaw: -45 * direction }));
        drawn.set(key, layer);
        return layer;
    };
    // PERFORMANCES repeat poses from MOVES, so they add actions but no pictures. Nine movements in
    // eight directions make 72 actions, and the performances begin at 40.
    for (const { poses, delayMs, sound, soundFrame } of [...MOVES, ...PERFORMANCES])
        book.addTurningAction(
            (direction) =>
                poses.map((pose, i) => ({
                    layers: [drawPose(pose, direction)],
                    sound: i === soundFrame ? sound : SILENT,
                })),
            delayMs,
        );
    return book.finish();
}
