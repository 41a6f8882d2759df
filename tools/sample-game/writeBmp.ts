/*
 * Turns a picture into the bytes of a bitmap file. The colours are read first, then their number
 * decides between palette indexes and full colour, which fixes all sizes before the headers are
 * written. The rows follow from the bottom up.
 */
import { ByteWriter } from './ByteWriter';
import type { Picture } from './Picture';

const HEADERS_SIZE = 54;
const TRANSPARENT = 0xff00ff;

/** Its colours as 0xrrggbb. What is transparent becomes magenta: bitmaps have no alpha, and the game drops magenta. */
function readColours({ width, height, data }: Picture): Uint32Array {
    return Uint32Array.from({ length: width * height }, (_, i) => {
        const [red, green, blue, alpha] = data.subarray(i * 4);
        return alpha < 128 ? TRANSPARENT : (red << 16) | (green << 8) | blue;
    });
}

const blueFirst = (colour: number) => [colour & 255, (colour >> 8) & 255, colour >> 16];

/** A bitmap with a palette where 256 colours are enough, else with 24 bits a pixel. */
export function writeBmp(picture: Picture): Uint8Array<ArrayBuffer> {
    const { width, height } = picture;
    const pixels = readColours(picture);
    // Set and Map keep the order of insertion, so the palette written from the keys matches these
    // indexes.
    const palette = new Map([...new Set(pixels)].map((colour, i) => [colour, i]));
    // Zero stands for no palette; 257 colours no longer fit an index of one byte.
    const colours = palette.size <= 256 ? palette.size : 0;
    const rowSize = width * (colours > 0 ? 1 : 3);
    // Rows fill up to a multiple of 4 bytes: 5 pixels of 3 bytes make 15, so 1 is added.
    const padding = (4 - (rowSize % 4)) % 4;
    const size = (rowSize + padding) * height;
    const start = HEADERS_SIZE + colours * 4;

    const w = new ByteWriter()
        .text('BM')
        .u32(start + size)
        .u32(0)
        .u32(start);
    w.u32(40)
        .i32(width, height)
        .u16(1)
        .u16(colours > 0 ? 8 : 24)
        .u32(0)
        .u32(size)
        .i32(2835, 2835)
        .u32(colours)
        .u32(0);
    if (colours > 0) for (const colour of palette.keys()) w.bytes(blueFirst(colour)).u8(0);
    for (let y = height - 1; y >= 0; y--) {
        for (const colour of pixels.subarray(y * width, (y + 1) * width))
            if (colours > 0) w.u8(palette.get(colour)!);
            else w.bytes(blueFirst(colour));
        w.zeros(padding);
    }
    return w.finish();
}
