/*
 * Checks the image decoder, from its rounding helpers up to whole images, with input built by
 * hand. The planes have an empty coded stream and only constant bands, so that their values come
 * straight from raw bits and the expected colours can be worked out on paper. Damaged images are
 * recognised by a part of their error message.
 */
import { expect, test } from 'vitest';
import { decodeIGCTexture } from './decodeIGCTexture';
import { HALF, RND, runInversePass } from './runInversePass';

const decode = (Width: number, Height: number, bytes: ArrayLike<number>, Alpha = 0) =>
    decodeIGCTexture({ Width, Height, Alpha, ImageData: Uint8Array.from(bytes) });

/** An image plane without a coded stream. Its raw stream holds these values, each in the given number of bits. */
function rawPlane(...fields: [value: number, bits: number][]): number[] {
    // Room for 512 bits. A flat plane takes 17 + 12 × 33 = 413; bits past the end would be dropped
    // silently.
    const bytes = new Uint8Array(64);
    let at = 0;
    for (const [value, bits] of fields) {
        for (let i = 0; i < bits; i++, at++) bytes[at >> 3] |= ((value >> i) & 1) << (at & 7);
    }
    // The two stream lengths, lowest byte first: 0 coded bytes, then 64 raw ones. The raw length
    // is put in a single byte, so it must stay below 256.
    return [0, 0, 0, 0, bytes.length, 0, 0, 0, ...bytes];
}

/**
 * The lowest bit is the flag for a constant band and the 16 bits above it are the value: 283
 * becomes 567.
 */
const constant = (value: number): [number, number] => [(value << 1) | 1, 17];
/**
 * Four levels with three detail bands each. Every band has the quantiser 1, then the constant 0.
 */
const noDetail = Array.from({ length: 12 }, (): [number, number][] => [[1, 16], constant(0)]).flat();
const flatPlane = (average: number) => rawPlane(constant(average), ...noDetail);

test('rounds halves and 16-bit fractions as the format does', () => {
    expect([-1, -2, 1, 2].map(HALF)).toEqual([-1, -2, 1, 1]);
    expect([32_768, 32_769, -32_768].map(RND)).toEqual([0, 1, -1]);
});

test('the short filter makes sums and differences, first along rows', () => {
    // The rows (10, 4) and (2, 0) become (12, 8) and (2, 2). Down the columns, 12 and 2 then give
    // 13 and 11, and 8 and 2 give 9 and 7.
    const plane = Int16Array.of(10, 4, 2, 0);
    runInversePass(plane, new Int16Array(4), 2, 2, 2, null);
    expect([...plane]).toEqual([13, 9, 11, 7]);
});

// At 16 × 32 the long filter runs once along the rows and twice down the columns. Each run divides an even plane by √2.
test.each([
    { planes: [283, 0, 0], pixel: [100, 100, 100, 255] },
    { planes: [283, 113, 0, 85], pixel: [130, 90, 90, 30] },
    { planes: [900, 0, 0], pixel: [255, 255, 255, 255] },
])('constant planes $planes give one colour', ({ planes, pixel }) => {
    // Three passes turn 283, 113 and 85 into 100, 40 and 30. Green is then 100 - 40 / 4 = 90, red
    // 90 + 40 = 130 and blue 90 + 0. The value 900 ends at 318 and is clipped to 255.
    const pixels = decode(16, 32, [0, 0, 0, 0, ...planes.flatMap((value) => flatPlane(value))], planes.length - 3);
    expect(pixels.length).toBe(16 * 32 * 4);
    expect([...pixels.subarray(0, 4), ...pixels.subarray(-4)]).toEqual([...pixel, ...pixel]);
});

test('images of up to 256 pixels are stored without compression', () => {
    const bytes = Uint8Array.from({ length: 1030 }, (_, i) => i);
    expect(decode(32, 8, bytes)).toEqual(bytes.subarray(0, 1024));
});

test.each<[number, number, number[], string]>([
    [8, 8, [1], 'small-image fallback expects 256 RGBA bytes, got 1 (W=8, H=8)'],
    [48, 8, [1], 'unsupported image size (W=48, H=8)'],
    [-4, 4, [1], 'unsupported image size (W=-4, H=4)'],
    [128, 64, [1], '128×64 (8192 px) exceeds cap (16777216 px / 4096× of 1 B)'],
    [32, 32, [0, 0, 0, 0, ...rawPlane([0, 1], [8192, 16])], 'igc arith alphabet 8193 exceeds cap 8192'],
    [32, 32, [1], 'decodeHigh1: stuck at h=2 w=1 after 65 consecutive'],
    [16, 32, [1], 'decodeHigh1AfterFirst: stuck at h=1 w=1 after 65 consecutive'],
])('a damaged image of %d × %d', (width, height, bytes, message) => {
    // The last two cases run out of data after one byte, and missing bytes count as zeros. After
    // its first coefficient, a 2 × 2 band has two rows and one column left, while a 1 × 2 band has
    // already finished a row. Run 65 is the first above the limit of 64.
    expect(() => decode(width, height, bytes)).toThrow(message);
});
