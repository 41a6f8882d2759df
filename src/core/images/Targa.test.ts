/*
 * Builds tiny TGA files in memory and checks the decoded pixels or the error message. `tga` writes
 * the header, palette and pixels with defaults for a single 24-bit pixel, so each case names just
 * what differs. `decode` loads such a file and returns its pixels as a flat list of red, green,
 * blue and alpha. The run-length test also calls `decodeRLEData` directly.
 */
import { expect, test } from 'vitest';
import { Targa } from './Targa';

interface Picture {
    type?: number;
    width?: number;
    height?: number;
    depth?: number;
    flags?: number;
    /** The palette's colours, each as blue, green and red. */
    palette?: number[];
    pixels: number[];
}

/**
 * The flag for rows stored from the top down; without it the first row is the bottom one.
 */
const TOP_LEFT = 0x20;

function tga({ type = 2, width = 1, height = 1, depth = 24, flags = TOP_LEFT, palette = [], pixels }: Picture) {
    // The palette's length goes into the low byte alone, so a test palette must have fewer than
    // 256 colours.
    const map = palette.length ? [palette.length / 3, 0, 24] : [0, 0, 0];
    const header = [
        0,
        palette.length ? 1 : 0,
        type,
        0,
        0,
        ...map,
        0,
        0,
        0,
        0,
        width & 255,
        width >> 8,
        height & 255,
        height >> 8,
        depth,
        flags,
    ];
    return Uint8Array.from([...header, ...palette, ...pixels]);
}

function decode(picture: Picture): number[] {
    const targa = new Targa();
    targa.load(tga(picture));
    const { width, height } = targa.header;
    // A plain object with a zeroed array stands in for a canvas's `ImageData`, so the test needs
    // no browser.
    return [...targa.getImageData({ data: new Uint8ClampedArray(width * height * 4) }).data];
}

/**
 * Colours are stored as blue, green, red. The 16-bit bytes 0xff, 0x7f form 0x7fff: three times 31,
 * each shifted to 248, with the top bit clear for alpha 0. The short file lacks the last two
 * bytes, which count as 0, so its second pixel is blue 4.
 */
const colours: [name: string, picture: Picture, rgba: number[]][] = [
    ['8-bit grey', { type: 3, depth: 8, pixels: [7] }, [7, 7, 7, 255]],
    ['a palette', { type: 1, depth: 8, palette: [9, 9, 9, 1, 2, 3], pixels: [1] }, [3, 2, 1, 255]],
    ['an index past the palette', { type: 1, depth: 8, palette: [9, 9, 9], pixels: [1] }, [0, 0, 0, 255]],
    ['16-bit grey', { type: 3, depth: 16, pixels: [7, 8] }, [7, 7, 7, 8]],
    ['16-bit colour, clear', { depth: 16, pixels: [0xff, 0x7f] }, [248, 248, 248, 0]],
    ['16-bit colour, solid', { depth: 16, pixels: [0x00, 0xfc] }, [248, 0, 0, 255]],
    ['24-bit colour', { pixels: [1, 2, 3] }, [3, 2, 1, 255]],
    ['32-bit colour', { depth: 32, pixels: [0xff, 0, 0xfe, 0x80] }, [254, 0, 255, 128]],
    ['32-bit magenta', { depth: 32, pixels: [0xff, 0, 0xff, 0x80] }, [0, 0, 0, 0]],
    ['a short file', { width: 2, pixels: [1, 2, 3, 4] }, [3, 2, 1, 255, 0, 0, 4, 255]],
];
test.each(colours)('reads %s', (_name, picture, rgba) => expect(decode(picture)).toEqual(rgba));

test('pixels start at the corner that the flags give', () => {
    const greyAt = (flags: number) =>
        decode({ type: 3, depth: 8, width: 2, height: 2, flags, pixels: [1, 2, 3, 4] }).filter((_, i) => i % 4 === 0);
    // Flag 0x20 starts at the top and 0x10 at the right. With 0x00 the stored row 1, 2 lands at
    // the bottom, which gives 3, 4, 1, 2.
    expect([0x00, 0x10, 0x20, 0x30].map(greyAt)).toEqual([
        [3, 4, 1, 2],
        [4, 3, 2, 1],
        [1, 2, 3, 4],
        [2, 1, 4, 3],
    ]);
});

test('unpacks runs and raw pixels, and leaves the rest of a short file empty', () => {
    // Reading starts at offset 1, past the 9, with two bytes per pixel. 0x82 repeats one pixel
    // three times, 0x01 copies two, and 0x02 announces three but finds a single byte.
    const pixels = new Targa().decodeRLEData(Uint8Array.of(9, 0x82, 1, 2, 0x01, 3, 4, 5, 6, 0x02, 7), 1, 2, 16);
    expect([...pixels]).toEqual([1, 2, 1, 2, 1, 2, 3, 4, 5, 6, 7, 0, 0, 0, 0, 0]);
    // 0x83 is a run of four pixels, one more than the image holds.
    const overlong = { type: 10, width: 3, pixels: [0x83, 1, 2, 3] };
    expect(() => decode(overlong)).toThrow('Targa: RLE packet exceeds image size');
});

/**
 * An image of 8000 x 8000 passes the header check and is refused for its data: even packed, the
 * run 0xff gives just 128 pixels.
 */
const faults: [picture: Picture, message: string][] = [
    [{ type: 0, pixels: [1] }, 'Targa::checkHeader() - No data'],
    [{ type: 1, depth: 8, pixels: [1] }, 'Targa::checkHeader() - Invalid colormap for indexed type'],
    [{ palette: [1, 2, 3], pixels: [1] }, 'Targa::checkHeader() - Why does the image contain a palette ?'],
    [{ width: 0, pixels: [1] }, 'Targa::checkHeader() - Invalid image size'],
    [{ width: 0xffff, height: 0xffff, pixels: [1] }, 'Targa::checkHeader() - Invalid image size'],
    [{ width: 8000, height: 8000, pixels: [1] }, 'Targa::load() - 1 bytes are no image of 8000 x 8000'],
    [{ type: 10, width: 8000, height: 8000, pixels: [0xff, 1, 2, 3] }, '4 bytes are no image'],
    [{ depth: 15, pixels: [1] }, 'Targa::checkHeader() - Invalid pixel size "15"'],
    [{ pixels: [] }, 'Targa::load() - No data'],
];
// A string given to `toThrow` may be any part of the message.
test.each(faults)('refuses %o', (picture, message) => expect(() => decode(picture)).toThrow(message));
