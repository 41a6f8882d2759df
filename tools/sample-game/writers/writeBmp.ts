/*
 * Encodes a picture as a bitmap in steps that pass on whole arrays: readColours reduces it to
 * numbers, listColours looks for a palette, and packRows lays out the rows. An empty palette is
 * the sign for 24 bits a pixel, and the headers, the row size and packRows all go by it.
 */
import type { Picture } from '../Picture';
import { ByteWriter } from './ByteWriter';

const HEADERS_SIZE = 54;
const TRANSPARENT = 0xff00ff;

/**
 * Returns the picture's colours as 0xrrggbb. Transparent pixels become magenta, which the game leaves out, because
 * bitmaps have no alpha.
 */
function readColours({ width, height, data }: Picture): Uint32Array {
    const pixels = new Uint32Array(width * height);
    for (let i = 0, at = 0; i < pixels.length; i++, at += 4)
        pixels[i] = data[at + 3] < 128 ? TRANSPARENT : (data[at] << 16) | (data[at + 1] << 8) | data[at + 2];
    return pixels;
}

/** The place of each colour in a palette; empty where there are too many for one. */
function listColours(pixels: Uint32Array): Map<number, number> {
    const palette = new Map<number, number>();
    for (let i = 0; i < pixels.length; i++) {
        if ((i > 0 && pixels[i] === pixels[i - 1]) || palette.has(pixels[i])) continue;
        // This is the 257th colour, too many for indexes of one byte.
        if (palette.size === 256) return new Map();
        palette.set(pixels[i], palette.size);
    }
    return palette;
}

function packRows(pixels: Uint32Array, width: number, rowSize: number, palette: Map<number, number>): Uint8Array {
    const height = pixels.length / width;
    const rows = new Uint8Array(rowSize * height);
    // The file starts with the bottom row, so row 0 goes to the last place. Bytes after a row's
    // pixels stay zero as its padding.
    for (let y = 0; y < height; y++)
        for (let x = 0, at = (height - 1 - y) * rowSize; x < width; x++) {
            const colour = pixels[y * width + x];
            if (palette.size > 0) {
                // In a run of one colour the index just written is used again, without a lookup.
                rows[at] = x > 0 && colour === pixels[y * width + x - 1] ? rows[at - 1] : palette.get(colour)!;
                at++;
            } else {
                // The byte array keeps the low 8 bits of each value, so this stores blue, green
                // and red.
                rows[at++] = colour;
                rows[at++] = colour >> 8;
                rows[at++] = colour >> 16;
            }
        }
    return rows;
}

const blueFirst = (colour: number) => [colour & 255, (colour >> 8) & 255, colour >> 16];

/** A bitmap with a palette where 256 colours are enough, else with 24 bits a pixel. */
export function writeBmp(picture: Picture): Uint8Array<ArrayBuffer> {
    const { width, height } = picture;
    const pixels = readColours(picture);
    const palette = listColours(pixels);
    const colours = palette.size;
    // Rounded up to a multiple of 4: 5 pixels of 3 bytes make 15, so the row takes 16.
    const rowSize = Math.ceil((width * (colours > 0 ? 1 : 3)) / 4) * 4;
    const size = rowSize * height;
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
    // The keys come in the order in which they were numbered; an empty palette writes nothing.
    for (const colour of palette.keys()) w.bytes(blueFirst(colour)).u8(0);
    return w.bytes(packRows(pixels, width, rowSize, palette)).finish();
}
