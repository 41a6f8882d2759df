/*
 * Checks the emblem rules with made-up headers, mainly at the limits of size in bytes and of width
 * and height.
 */
import { expect, test } from 'vitest';
import { isValidEmblemFile } from './isValidEmblemFile';

function createFile(tag: string, length: number, width: number, height: number): Uint8Array {
    // The buffer has at least 26 bytes, so the header can be written even for a shorter file, and
    // is cut to length afterwards.
    const file = new Uint8Array(Math.max(length, 26));
    const view = new DataView(file.buffer);
    file.set(new TextEncoder().encode(tag));
    for (const [index, side] of [width, height].entries()) {
        // The sides are written at the GIF and the bitmap offsets alike, whatever the tag says.
        view.setInt16(6 + index * 2, side, true);
        view.setInt32(18 + index * 4, side, true);
    }
    return file.slice(0, length);
}

test.each([
    ['BM', 1783, 24, -24, true],
    ['BM', 1784, 24, 24, false],
    ['BM', 1782, 24, 25, false],
    ['BM', 25, 24, 24, false],
    ['GIF', 50_000, 24, 24, true],
    ['GIF', 50_001, 24, 24, false],
    ['GIF', 9, 24, 24, false],
    ['GIF', 100, 32, 24, false],
    ['PNG', 100, 24, 24, false],
])('%s of %i bytes, %i x %i: %s', (tag, length, width, height, isValid) => {
    expect(isValidEmblemFile(createFile(tag, length, width, height))).toBe(isValid);
});
