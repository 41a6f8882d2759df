/*
 * Draws the mouse pointers of the sample game as one sprite with a numbered action for each
 * pointer. Small functions model a pose out of coloured balls around the origin, and the table of
 * actions collects these poses as frames. Each frame is then rendered flat and placed so that its
 * origin falls on the pixel that clicks, as far as the picture's left and top edges allow.
 */
import type { Triple } from '../writers/writeRsw';
import { arc, BLUE, CLAY_COLOURS, GLOVE, GOLD, INK, modelGlove, RED, STEEL, shift, WOOD } from './figures/clayShapes';
import { createPalette } from './figures/createPalette';
import { type Ball, drawFigure, limb, move } from './figures/drawFigure';
import { SpriteBook, type SpriteFiles } from './figures/SpriteBook';

const FLAT = { yaw: 0, pitch: 0 };
const RADIANS = Math.PI / 180;

/**
 * Where the game draws a pointer in its picture of 50 x 50 pixels, and the pixel that clicks. Anything outside the
 * picture is cut off.
 */
interface Spot {
    readonly draw: readonly [number, number];
    readonly point: readonly [number, number];
}

/**
 * Used for each action without an entry in `SPOTS`, such as the sword of action 5. These click
 * with the top left pixel.
 */
const TIP: Spot = { draw: [1, 19], point: [0, 0] };
/**
 * The keys are positions in `ACTIONS`, so both tables must change together when an action is
 * moved.
 */
const SPOTS: Readonly<Record<number, Spot>> = {
    1: { draw: [20, 40], point: [20, 20] },
    4: { draw: [18, 26], point: [10, 0] },
    7: { draw: [10, 32], point: [0, 0] },
    9: { draw: [20, 40], point: [15, 15] },
    10: { draw: [20, 50], point: [20, 28] },
    13: { draw: [13, 25], point: [14, 6] },
};
/** The game draws a pointer this many pixels above the place that `draw` gives. */
const CANVAS_RISE = 17.5;

/**
 * Turns about the origin, from the x axis towards the y axis: 90 degrees take [1, 0] to [0, 1].
 * Whatever should stay on the clicking pixel must therefore be at the origin before the turn.
 */
const turn = (balls: readonly Ball[], degrees: number): Ball[] =>
    balls.map((ball) => {
        const [sin, cos] = [Math.sin(degrees * RADIANS), Math.cos(degrees * RADIANS)];
        const [x, y, z] = ball.at;
        return { ...ball, at: [x * cos - y * sin, x * sin + y * cos, z] };
    });

/** The origin of each pointer is the place that it points at. */
const pointingHand = (pressed: number) =>
    turn(shift(modelGlove([1, 0.1, 0.05, 0]), [4.4, -13.2 + pressed, 0]), 28).map((ball) => ({
        ...ball,
        at: move(ball.at, [1.4, -1, 0]),
    }));

/**
 * The dots are at x -6, 0 and 6. Their depth of 7 plus a radius of 1.9 lets them stand out of the
 * bubble, whose radius is 7.5.
 */
const speech = (dots: number): Ball[] => [
    ...limb([-8, 0, 0], [8, 0, 0], 7.5, 7.5, GLOVE),
    ...limb([-4, -6, 0], [-8, -13, 0], 3, 0.6, GLOVE),
    ...Array.from({ length: dots }, (_, i) => ({
        at: [i * 6 - 6, 0, 7] as Triple,
        radius: 1.9,
        colour: INK,
        tone: 1,
    })),
];

/**
 * The blade's tip is at the origin, so the swing moves the hilt while the tip stays on the target.
 */
const sword = (swing: number): Ball[] =>
    turn(
        [
            ...limb([0, 0, 0], [0, -4, 0], 0.6, 2, STEEL),
            ...limb([0, -4, 0], [0, -17, 0], 2, 2.2, STEEL),
            ...limb([-5, -18, 0], [5, -18, 0], 1.9, 1.9, GOLD),
            ...limb([0, -19, 0], [0, -24, 0], 1.8, 1.8, WOOD),
            { at: [0, -26, 0], radius: 2.5, colour: GOLD },
        ],
        38 + swing,
    );

const turnArrows = (degrees: number): Ball[] =>
    [0, 180].flatMap((half) =>
        turn(
            [...arc(9, 20, 130, 1.9, GOLD), ...shift(limb([0, 0, 0], [-4.4, -5, 0], 4, 0.6, GOLD), [-6, 7, 0])],
            half + degrees,
        ),
    );

const gate = (degrees: number): Ball[] =>
    [0, 120, 240].flatMap((arm) =>
        turn(
            Array.from({ length: 26 }, (_, i) => {
                // Each arm winds outwards over 25 * 7 = 175 degrees, from 2 to 12.5 away from the
                // centre, while its balls shrink from 2.9 to 0.9.
                const angle = i * 7 * RADIANS;
                const at: Triple = [Math.cos(angle) * (2 + i * 0.42), Math.sin(angle) * (2 + i * 0.42), 0];
                return { at, radius: 2.9 - i * 0.08, colour: BLUE };
            }),
            arm + degrees,
        ),
    );

const crosshair = (degrees: number): Ball[] =>
    turn(
        [
            ...arc(11, 0, 359, 1.5, RED),
            ...[0, 90, 180, 270].flatMap((side) => turn(limb([16, 0, 1], [6, 0, 1], 2, 0.7, GOLD), side)),
        ],
        degrees,
    );

const noWay: Ball[] = [...arc(9, 0, 359, 2.2, RED), ...limb([-6, 6, 0], [6, -6, 0], 2.1, 2.1, RED)];

const ARROW = [pointingHand(0)];
/**
 * Leaves out the full angle, because there the shape looks as it does in the first frame. With 120
 * degrees and 6 frames the gate turns by 20 each time and repeats without a jump, as its three
 * arms are 120 degrees apart.
 */
const swinging = (draw: (degrees: number) => Ball[], degrees: number, frames: number) =>
    Array.from({ length: frames }, (_, i) => draw((i * degrees) / frames));

/** The pointer's actions by number, with the time of a frame. */
const ACTIONS: readonly { readonly frames: readonly Ball[][]; readonly delayMs: number }[] = [
    { frames: ARROW, delayMs: 100 },
    { frames: [speech(1), speech(2), speech(3), speech(3)], delayMs: 200 },
    { frames: [pointingHand(0), pointingHand(-2)], delayMs: 250 },
    { frames: ARROW, delayMs: 100 },
    { frames: swinging(turnArrows, -180, 6), delayMs: 90 },
    { frames: [sword(0), sword(6), sword(12), sword(6)], delayMs: 120 },
    { frames: ARROW, delayMs: 100 },
    { frames: swinging(gate, 120, 6), delayMs: 80 },
    { frames: ARROW, delayMs: 100 },
    {
        frames: [
            modelGlove([1, 1, 1, 1], 1),
            modelGlove([0.6, 0.6, 0.6, 0.6], 0.6),
            modelGlove([0.1, 0.1, 0.1, 0.1], 0),
        ],
        delayMs: 150,
    },
    { frames: swinging(crosshair, 90, 6), delayMs: 160 },
    { frames: ARROW, delayMs: 100 },
    { frames: ARROW, delayMs: 100 },
    { frames: [noWay], delayMs: 100 },
];

export function drawCursors(): SpriteFiles {
    const book = new SpriteBook(createPalette(CLAY_COLOURS));
    for (const [action, { frames, delayMs }] of ACTIONS.entries()) {
        const { draw, point } = SPOTS[action] ?? TIP;
        // The offset from where the game draws to the pixel that clicks. For `TIP` it is -1 across
        // and ceil(0 - 19 + 17.5) = -1 down.
        const [right, down] = [point[0] - draw[0], Math.ceil(point[1] - draw[1] + CANVAS_RISE)];
        book.addAction(
            frames.map((balls) => {
                const picture = drawFigure(balls, FLAT);
                const layer = book.addPicture(picture);
                // A layer is placed by its centre, so half the width must fit to the right of the
                // picture's left edge: 30 pixels drawn at 1 need an x of at least 14. The next
                // line does the same for the top edge. A pointer moved by this limit no longer has
                // its origin exactly on the clicking pixel.
                const x = Math.max(layer.x + right, picture.width / 2 - draw[0]);
                const y = Math.max(layer.y + down, Math.ceil(picture.height / 2 - draw[1] + CANVAS_RISE));
                return { layers: [{ ...layer, x, y }] };
            }),
            delayMs,
        );
    }
    return book.finish();
}
