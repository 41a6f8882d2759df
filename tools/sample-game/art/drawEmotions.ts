/*
 * Models the balloons and signs of the emotions from clay balls and turns them into one sprite.
 * The shapes are built once, when the module loads. drawEmotions then draws each entry of EMOTIONS
 * as a single picture and adds one action for every number up to LAST_EMOTION. Actions are
 * numbered in the order in which they are added, so the order of EMOTIONS is the numbering. A hop
 * only moves the finished picture and needs no drawing of its own.
 */
import type { Triple } from '../writers/writeRsw';
import { arc, BLUE, CLAY_COLOURS, GLOVE, GOLD, INK, modelGlove, PINK, RED, shift } from './figures/clayShapes';
import { createPalette } from './figures/createPalette';
import { type Ball, drawFigure, limb } from './figures/drawFigure';
import { SpriteBook, type SpriteFiles } from './figures/SpriteBook';

/**
 * Seen straight on, x and y are plain pixels, and z only decides which ball covers which.
 */
const FLAT = { yaw: 0, pitch: 0 };
/** The game knows emotions up to this number; those without a picture of their own are a balloon with dots. */
const LAST_EMOTION = 107;
/**
 * The place of the dotted balloon in EMOTIONS. It has to change when an entry is inserted before
 * it.
 */
const DOTS = 10;
/** How far the dots lie in front of a balloon's middle, so that they are drawn on it. */
const FRONT = 14;
/** Lowers the emotions a little. The game shows them 100 pixels up, which is more than the novice is tall. */
const OVER_HEAD: Triple = [0, -12, 0];

const dot = (x: number, y: number, radius: number, colour: number): Ball => ({ at: [x, y, FRONT], radius, colour });

/**
 * Two limbs run from the lobes to one shared tip. With size 11 the lobes lie at x -5.5 and 5.5, y
 * 3.3, and the tip at y -8.8.
 */
const heart = (x: number, y: number, size: number): Ball[] =>
    [-1, 1].flatMap((side) =>
        limb(
            [x + side * size * 0.5, y + size * 0.3, FRONT],
            [x, y - size * 0.8, FRONT],
            size * 0.62,
            size * 0.25,
            PINK,
        ),
    );

const drop = (x: number, y: number): Ball[] => limb([x, y - 2, FRONT], [x + 2, y + 5, FRONT], 3.4, 0.6, BLUE);

const balloon: readonly Ball[] = [
    ...limb([-4, 0, 0], [4, 0, 0], 12, 12, GLOVE),
    ...limb([-3, -9, 0], [-6, -17, 0], 3, 0.6, GLOVE),
];

const question = [
    ...shift(arc(4, 170, -70, 1.9, BLUE), [0, 4, FRONT]),
    ...limb([1, 0, FRONT], [0, -3, FRONT], 1.9, 1.9, BLUE),
];

const dots = [-6, 0, 6].map((x) => dot(x, 0, 2, INK));

const note = [
    dot(-4, -4, 2.9, INK),
    dot(5, -2, 2.9, INK),
    ...limb([-1.6, -4, FRONT], [-1.6, 7, FRONT], 1, 1, INK),
    ...limb([7.4, -2, FRONT], [7.4, 8, FRONT], 1, 1, INK),
    ...limb([-1.6, 7, FRONT], [7.4, 8.6, FRONT], 1.7, 1.7, INK),
];

const angry = [0, 90, 180, 270].flatMap((side) => {
    const [sin, cos] = [Math.sin((side * Math.PI) / 180), Math.cos((side * Math.PI) / 180)];
    // Turns a point around the middle, so that one corner is repeated four times: at 90 degrees
    // (2, 7) becomes (-7, 2).
    const at = (x: number, y: number): Triple => [x * cos - y * sin, x * sin + y * cos, FRONT];
    return [...limb(at(2, 7), at(2.6, 2.6), 1.5, 1.5, RED), ...limb(at(2.6, 2.6), at(7, 2), 1.5, 1.5, RED)];
});

const idea = [dot(0, 3, 5, GOLD), ...limb([0, -3, FRONT], [0, -6, FRONT], 2.6, 2.2, INK)];

/**
 * A widening spiral. The last dot, i = 43, lies after about 2.3 turns and at most 7.9 pixels out,
 * well within the balloon's radius of 12.
 */
const scribble = Array.from({ length: 44 }, (_, i) => {
    const angle = i * 0.33;
    return dot(Math.cos(angle) * (1 + i * 0.16), Math.sin(angle) * (1 + i * 0.14), 1.1, INK);
});

const hand = (fingers: readonly [number, number, number, number]) => shift(modelGlove(fingers), [0, 0, FRONT]);

/** The first emotions by number. */
const EMOTIONS: readonly (readonly Ball[])[] = [
    [...balloon, ...limb([0, 7, FRONT], [0, -1, FRONT], 2.8, 1.6, RED), dot(0, -6, 2.2, RED)],
    [...balloon, ...question, dot(0, -7, 2, BLUE)],
    [...balloon, ...note],
    [...heart(0, 0, 11)],
    [...heart(-6, -2, 7), ...heart(6, 4, 8)],
    [...drop(-3, 0), ...drop(5, 3)],
    [...balloon, ...idea],
    [...balloon, ...scribble],
    [...angry],
    [dot(0, 0, 9, GOLD), ...shift(arc(4, 50, 310, 1.2, RED), [0, 0, 10])],
    [...balloon, ...dots],
    hand([0.1, 0.1, 0.1, 0.1]),
    hand([0.1, 1, 1, 0.1]),
    hand([1, 1, 1, 1]),
];

/** An emotion hops up, then it stays for a while. */
const HOPS = [0, 3, 5, 4, 2, 0, 0, 0, 0, 0, 0, 0];
const FRAME_MS = 120;

export function drawEmotions(): SpriteFiles {
    const book = new SpriteBook(createPalette(CLAY_COLOURS));
    const layers = EMOTIONS.map((balls) => book.addPicture(drawFigure(shift(balls, OVER_HEAD), FLAT)));
    for (let emotion = 0; emotion <= LAST_EMOTION; emotion++) {
        // Undefined from 14 on. Those numbers get the dots as one frame of 12 * 120 = 1440 ms, as
        // long as a whole hop.
        const layer = layers[emotion];
        // Picture y grows downward, so a hop is subtracted to go up.
        if (layer)
            book.addAction(
                HOPS.map((hop) => ({ layers: [{ ...layer, y: layer.y - hop }] })),
                FRAME_MS,
            );
        else book.addAction([{ layers: [layers[DOTS]] }], FRAME_MS * HOPS.length);
    }
    return book.finish();
}
