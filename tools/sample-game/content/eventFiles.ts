/*
 * Paints pictures with the skin's painters and packs them into sprites for carts, number fonts,
 * the winner's banner and the slot machine; one sound is composed besides. Every sprite goes
 * through the helper sprite, which pairs a list of pictures with actions made of frames and
 * layers. A layer refers to its picture by position in that list, so the order of the pictures and
 * the numbers given to layer must agree.
 */
import { getCartPath } from '../../../src/db/lookups/looks/equipmentPaths';
import { EFFECT_SPRITES } from '../archiveFolders';
import { Canvas } from '../art/Canvas';
import { composeSound } from '../art/composeSounds';
import { at, layers } from '../skin/painters/arrange';
import { icon } from '../skin/painters/icons';
import { label } from '../skin/painters/label';
import type { Painter, Tint } from '../skin/painters/Painter';
import { cell, plate } from '../skin/painters/surfaces';
import { type ActionLayer, writeAct } from '../writers/writeAct';
import { writeSpr } from '../writers/writeSpr';

type NamedFile = readonly [name: string, bytes: Uint8Array];
/** Frames, each a list of layers. */
type Frames = readonly (readonly ActionLayer[])[];

const DIRECTIONS = 8;
/**
 * The position is the cart's type: these are 0 to 9, and the decorated carts continue from 10 to
 * 13. A tint inserted in between would renumber those after it.
 */
const CART_TINTS: readonly Tint[] = [
    'sand',
    'wood',
    'green',
    'blue',
    'red',
    'purple',
    'orange',
    'teal',
    'steel',
    'gold',
];
const DECORATED_CARTS = ['gift', 'flower', 'apple', 'cog'] as const;
const SIGNS = [
    ['heart', 'red'],
    ['star', 'gold'],
    ['clover', 'green'],
    ['bell', 'blue'],
] as const;

function paint(width: number, height: number, painter: Painter): Canvas {
    const canvas = new Canvas(width, height);
    painter(canvas, 0);
    return canvas;
}

/**
 * Shifts are measured between centres, so 0, 0 puts a picture in the middle.
 */
const layer = (frame: number, x = 0, y = 0): ActionLayer => ({ x, y, frame, trueColour: true });

/**
 * Nesting runs from actions to frames to layers. All actions of a sprite share one delay.
 */
const sprite = (name: string, pictures: Canvas[], actions: readonly Frames[], delayMs = 150): NamedFile[] => [
    [`${name}.spr`, writeSpr({ indexed: [], trueColour: pictures, palette: new Uint8Array(1024) })],
    [
        `${name}.act`,
        writeAct({
            actions: actions.map((frames) => ({ frames: frames.map((parts) => ({ layers: parts })), delayMs })),
        }),
    ],
];

/**
 * Draws the text four times, shifted by 2 pixels towards each corner, and then once more in its
 * tint. The shadows must come first, or they would cover the letters.
 */
function outlined(text: string, width: number, height: number, scale: number, tint: Tint): Canvas {
    const shadows = [-2, 2].flatMap((x) => [-2, 2].map((y) => at(x, y, width, height, label(text, { scale }))));
    return paint(width, height, layers(...shadows, label(text, { scale, tint })));
}

/** A sprite for writing numbers, with an action for each digit and one for the separator. */
function font(name: string, separator: string, scale: number): NamedFile[] {
    // A sign's index is both its picture and its action, so the digit 7 is action 7 and the
    // separator is action 10.
    const signs = [...`0123456789${separator}`];
    const pictures = signs.map((sign) => outlined(sign, scale * 6 + 4, scale * 10, scale, 'gold'));
    return sprite(
        `${EFFECT_SPRITES}\\${name}`,
        pictures,
        signs.map((_, index) => [[layer(index)]]),
    );
}

function banner(): NamedFile[] {
    // Moves by 25 a frame through 0, 25, 50 and 75 to 100, and stands there for the rest: 14
    // frames of 150 ms take 2.1 seconds.
    const slide = Array.from({ length: 14 }, (_, step) => [layer(0, Math.min(step * 25, 100))]);
    return sprite(`${EFFECT_SPRITES}\\timeattack`, [outlined('First place!', 280, 44, 4, 'orange')], [slide]);
}

function carts(): NamedFile[] {
    const cart = (tint: Tint) => at(0, 14, 36, 36, icon('shopping-cart', tint));
    // The load is painted before the cart, so the cart hides its lower part and it seems to lie
    // inside.
    const decorated = DECORATED_CARTS.map((load) => layers(at(10, 2, 22, 22, icon(load, 'pink')), cart('wood')));
    // The cart looks the same from every direction, yet each direction needs its own action.
    const sides = Array.from({ length: DIRECTIONS }, () => [[layer(0, 0, -30)]]);
    return [...CART_TINTS.map(cart), ...decorated].flatMap((painter, type) =>
        sprite(getCartPath(type).replaceAll('/', '\\'), [paint(36, 50, painter)], sides),
    );
}

/** A slot machine that idles, spins, wins and loses. */
function slotMachine(): NamedFile[] {
    // Windows of 48 start at 14, 68 and 122; the last ends at 170, which leaves 14 at the right
    // edge of 184 as well.
    const reels = [0, 1, 2].map((reel) => at(14 + reel * 54, 46, 48, 56, cell('white')));
    const cabinet = paint(
        184,
        150,
        layers(plate('red'), at(0, 8, 184, 30, label('Lucky catch', { scale: 2, tint: 'white' })), ...reels),
    );
    const signs = SIGNS.map(([shape, tint]) => paint(36, 36, icon(shape, tint)));
    const captions = ['Press!', 'Caught!', 'Missed'].map((text) => outlined(text, 150, 30, 3, 'gold'));
    // Builds one frame. Picture 0 is the cabinet, 1 to 4 are the signs and 5 to 7 the captions.
    // The remainder lets faces run past the last sign, and the shifts of -54, 0 and 54 put them
    // into the three windows.
    const show = (faces: readonly number[], caption?: number) => [
        layer(0),
        ...faces.map((face, reel) => layer(1 + (face % SIGNS.length), (reel - 1) * 54)),
        ...(caption === undefined ? [] : [layer(1 + SIGNS.length + caption, 0, 50)]),
    ];
    // The caption shows for six frames and is gone for two, 900 ms on and 300 ms off.
    const blink = (faces: readonly number[], caption: number) =>
        Array.from({ length: 8 }, (_, step) => show(faces, step < 6 ? caption : undefined));
    // Each step moves every reel on by one sign: 0, 2, 1 first, and in the last step 3, 5, 4,
    // which wrap to 3, 1, 0.
    const spin = SIGNS.map((_, step) => show([step, step + 2, step + 1]));
    // The order is idle, spin, win, lose. A win shows three hearts, a loss two hearts and a bell.
    const actions = [blink([0, 1, 2], 0), spin, blink([0, 0, 0], 1), blink([0, 0, 3], 2)];
    return sprite('data\\sprite\\slotmachine', [cabinet, ...signs, ...captions], actions);
}

/** The sprites and sounds of carts, fights between players, and catching pets. */
export const eventFiles = (): NamedFile[] => [
    ...carts(),
    ...font('timefont', ':', 7),
    ...font('rankfont', '/', 4),
    ...banner(),
    ...slotMachine(),
    [
        'data\\wav\\effect\\number_change.wav',
        composeSound({ seconds: 0.15, pitch: [700, 900], breath: 0.02, volume: 0.3 }),
    ],
];
