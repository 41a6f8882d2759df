/*
 * Paints one square texture that holds all materials of the buildings, and names the place of each
 * for the models. One dice runs through all the painters, so an additional draw in one of them
 * changes the grain and shades of those that follow. Each painter works with fixed pixel
 * positions, which have to agree with the places in HOMESTEAD. Within a material the order matters
 * too, since later strokes cover earlier ones.
 */
import { Canvas, type Colour, colour, mix } from '../Canvas';
import { createDice, createNoise } from '../noise';
import type { TexturePart } from './ModelMesh';

const SIDE = 256;

/**
 * Turns pixels into shares of the texture and leaves out one pixel on each side, so that a
 * neighbouring material doesn't show at the rim. The wall runs from 1/256 to 127/256 instead of 0
 * to 0.5.
 */
const part = (left: number, top: number, width: number, height: number): TexturePart => [
    (left + 1) / SIDE,
    (top + 1) / SIDE,
    (left + width - 1) / SIDE,
    (top + height - 1) / SIDE,
];

/** The materials and their places in the texture that all buildings share. */
export const HOMESTEAD = {
    wall: part(0, 0, 128, 128),
    roof: part(128, 0, 128, 128),
    planks: part(0, 128, 64, 128),
    stone: part(64, 128, 64, 128),
    sill: part(64, 128, 64, 16),
    door: part(128, 128, 64, 64),
    window: part(192, 128, 64, 64),
    cloth: part(128, 192, 64, 64),
    bark: part(192, 192, 64, 64),
} as const;

const BEAM = colour('7d5236');
const BEAM_LIGHT = colour('a06f48');
const BEAM_DARK = colour('4f3226');

/** Paints a plank with a light upper edge, a dark lower one and some grain. */
function paintPlank(
    canvas: Canvas,
    left: number,
    top: number,
    width: number,
    height: number,
    dice: () => number,
): void {
    canvas.rectangle(left, top, width, height, mix(BEAM, BEAM_LIGHT, dice() * 0.5));
    // The grain follows the longer side; a square plank counts as lying.
    const lengthwise = height > width;
    // The number of strokes grows with the area: an upright of 10 by 128 gets 15.
    for (let i = 0; i < (width * height) / 90; i++) {
        const [x, y] = [left + 1 + dice() * (width - 2), top + 1 + dice() * (height - 2)];
        const length = 3 + dice() * 9;
        // Cuts the stroke short at the plank's end, so that it doesn't run into the next material.
        const [dx, dy] = lengthwise
            ? [0, Math.min(length, top + height - 1 - y)]
            : [Math.min(length, left + width - 1 - x), 0];
        canvas.stroke(x, y, dx, dy, dice() < 0.5 ? colour('5f3d2b', 110) : colour('bd8a5c', 90));
    }
    canvas.rectangle(left, top, lengthwise ? 1 : width, lengthwise ? height : 1, BEAM_LIGHT);
    const [x, y] = lengthwise ? [left + width - 1, top] : [left, top + height - 1];
    canvas.rectangle(x, y, lengthwise ? 1 : width, lengthwise ? height : 1, BEAM_DARK);
}

function paintWall(canvas: Canvas, dice: () => number): void {
    // 16 hills of 8 pixels make 128, so the plaster's spots repeat exactly with the wall. The y /
    // 420 darkens it towards the foot.
    const spots = createNoise(31, 16);
    for (let y = 0; y < 128; y++)
        for (let x = 0; x < 128; x++)
            canvas.set(x, y, mix(colour('e2cfa6'), colour('f7ebcd'), spots(x / 8, y / 8) * 0.7 + 0.3 - y / 420));
    for (const x of [0, 59, 118]) paintPlank(canvas, x, 0, 10, 128, dice);
    // Painted after the uprights, so the crossbeams run over them unbroken.
    for (const y of [0, 60, 116]) paintPlank(canvas, 0, y, 128, 12, dice);
    // Two braces lean from the outer uprights down to the middle one: in 50 steps the left one
    // goes from x 10 to 59 and the right one from 117 to 68.
    for (let i = 0; i < 50; i++) {
        for (const [x, lean] of [
            [10, 1],
            [117, -1],
        ] as const) {
            canvas.rectangle(x + lean * i, 70 + Math.floor(i * 0.9), 2, 8, BEAM);
            canvas.dab(x + lean * i, 69 + Math.floor(i * 0.9), BEAM_LIGHT);
        }
    }
}

/** Rows of round shingles, each row lying over the one below it. */
function paintRoof(canvas: Canvas, dice: () => number): void {
    const shades: readonly Colour[] = [colour('c8583f'), colour('b84b3b'), colour('d56a48'), colour('a94439')];
    // Starts with the lowest row so that each higher one can overlap it by 8 pixels. Row 8 begins
    // at 120 and fills the gaps between the round ends of row 7.
    for (let row = 8; row >= 0; row--)
        for (let column = -1; column < 9; column++) {
            // Odd rows shift by half a shingle; column -1 fills the half that this leaves open at
            // the left.
            const [left, top] = [128 + column * 16 + (row % 2) * 8, row * 16 - 8];
            const shade = shades[Math.floor(dice() * shades.length)];
            for (let y = 0; y < 24; y++)
                for (let x = 0; x < 16; x++) {
                    // Square for 16 pixels, then a half circle with a radius of 8.
                    const round = y < 16 || (x - 7.5) ** 2 + (y - 16) ** 2 < 64;
                    const [px, py] = [left + x, top + y];
                    // Shingles reach beyond the roof's square on all sides, and without this they
                    // would paint over the wall and the materials below.
                    if (!round || px < 128 || px > 255 || py < 0 || py > 127) continue;
                    const edge = x === 0 || x === 15 || (y > 16 && (x - 7.5) ** 2 + (y - 16) ** 2 > 44);
                    canvas.set(
                        px,
                        py,
                        edge ? colour('6e2b2e') : mix(shade, colour('f0946a'), x < 4 ? 0.35 : y < 11 ? 0 : 0.14),
                    );
                }
        }
}

function paintStone(canvas: Canvas, dice: () => number): void {
    // The mortar, which stays visible wherever no stone is set.
    canvas.rectangle(64, 128, 64, 128, colour('6f6a72'));
    for (let row = 0; row < 8; row++)
        for (let column = 0; column < 3; column++) {
            // Three stones of 21 pixels nearly fill the 64. In odd rows the last one starts at 52
            // and wraps round to the left edge, so the rows join when the material repeats.
            const left = 64 + ((column * 21 + (row % 2) * 10) % 64);
            const grey = mix(colour('99929a'), colour('c3bcb8'), dice());
            for (let y = 1; y < 15; y++)
                for (let x = 1; x < 20; x++) {
                    // Leaves the four corners to the mortar, which rounds the stone.
                    if ((x === 1 || x === 19) && (y === 1 || y === 14)) continue;
                    // A positive value lightens and a negative one darkens, as if light came from
                    // the top left.
                    const lit = y === 1 || x === 1 ? 0.45 : y === 14 || x === 19 ? -0.3 : dice() * 0.1;
                    const stone = lit > 0 ? mix(grey, colour('efe9df'), lit) : mix(grey, colour('5a5560'), -lit);
                    canvas.set(64 + ((left - 64 + x) % 64), 128 + row * 16 + y, stone);
                }
        }
}

function paintDoorAndWindow(canvas: Canvas, dice: () => number): void {
    for (let i = 0; i < 4; i++) paintPlank(canvas, 128 + i * 16, 128, 16, 64, dice);
    for (const y of [136, 176]) canvas.rectangle(130, y, 60, 5, colour('4a4550'));
    canvas.disc(180, 160, 3, colour('e8c468'));
    // This dark ground shows between the panes as the bars: they end at 222 and begin again at
    // 226.
    canvas.rectangle(192, 128, 64, 64, BEAM_DARK);
    for (const [left, top] of [
        [198, 134],
        [226, 134],
        [198, 162],
        [226, 162],
    ] as const) {
        canvas.rectangle(left, top, 24, 24, colour('f6cf73'));
        canvas.rectangle(left, top, 24, 8, colour('fbe7a5'));
        canvas.stroke(left + 4, top + 20, 12, -12, colour('fff6d2'));
    }
    for (const [x, y, width, height] of [
        [192, 128, 64, 5],
        [192, 187, 64, 5],
        [192, 128, 5, 64],
        [251, 128, 5, 64],
    ] as const)
        canvas.rectangle(x, y, width, height, BEAM_LIGHT);
}

function paintClothAndBark(canvas: Canvas, dice: () => number): void {
    canvas.rectangle(128, 192, 64, 64, colour('f3e7cb'));
    for (let i = 0; i < 64; i += 8) canvas.rectangle(128, 192 + i, 64, 1, colour('cdb992'));
    for (const x of [128, 158, 188]) canvas.rectangle(x, 192, 4, 64, BEAM);
    for (let x = 0; x < 64; x++) {
        // Climbs from 0 to 8/9 over nine pixels and drops back at once, which gives each ridge one
        // sharp dark side.
        const furrow = (x % 9) / 9;
        for (let y = 0; y < 64; y++) canvas.set(192 + x, 192 + y, mix(BEAM_DARK, BEAM, furrow + dice() * 0.25));
    }
    for (let i = 0; i < 70; i++) {
        const ink = dice() < 0.5 ? colour('46302a', 190) : colour('a5794f', 170);
        // The ranges keep the strokes within the bark: the lowest start is 241 and the greatest
        // length 13, which ends at 254.
        canvas.stroke(193 + dice() * 61, 193 + dice() * 48, dice() * 2 - 1, 4 + dice() * 9, ink);
    }
}

export function paintHomestead(): Canvas {
    const dice = createDice(32);
    const canvas = new Canvas(SIDE, SIDE);
    paintWall(canvas, dice);
    paintRoof(canvas, dice);
    for (let i = 0; i < 4; i++) paintPlank(canvas, i * 16, 128, 16, 128, dice);
    paintStone(canvas, dice);
    paintDoorAndWindow(canvas, dice);
    paintClothAndBark(canvas, dice);
    return canvas;
}
