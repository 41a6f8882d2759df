import { expect, test } from 'vitest';
import { readSprite } from './loadSprite';

/** Colour n of the palette has n as its red, green and blue. Its fourth byte must be ignored. */
const PALETTE = Array.from({ length: 1024 }, (_, at) => (at % 4 === 3 ? 7 : at >> 2));
const u16 = (value: number) => [value & 0xff, value >> 8];

const file = ([major, minor]: number[], width: number, height: number, pixels: number[]) => {
    const counts = major * 10 + minor > 11 ? [1, 0, 0, 0] : [1, 0];
    return Uint8Array.from([0x53, 0x50, minor, major, ...counts, ...u16(width), ...u16(height), ...pixels, ...PALETTE]);
};
const encoded = (...runs: number[]) => file([2, 1], 2, 2, [...u16(runs.length), ...runs]);

test.each([
    ['the short header', file([1, 1], 2, 2, [1, 0, 3, 4]), [1, 0, 3, 4]],
    ['1.10, which is 2.0', file([1, 10], 2, 2, [0, 0, 3, 4]), [0, 0, 3, 4]],
    ['runs of one, and of two for a count of 0', encoded(0, 1, 9, 0, 0), [0, 9, 0, 0]],
    ['a run up to the last pixel', encoded(5, 0, 3), [5, 0, 0, 0]],
])('reads %s', (_name, bytes, indices) => {
    expect([...readSprite(bytes).rgba]).toEqual(indices.flatMap((n) => [n, n, n, n ? 255 : 0]));
});

test.each([
    ['Invalid sprite header', file([1, 1], 1, 1, [1])],
    ['Unsupported sprite format', file([1, 0], 2, 2, [1, 2, 3, 4])],
    ['Unsupported sprite format', file([2, 2], 2, 2, [1, 2, 3, 4])],
    ['Invalid sprite dimensions', file([2, 0], 1025, 1024, [])],
    ['Truncated sprite pixels', file([2, 0], 2, 2, [1, 2, 3])],
    ['Truncated sprite', file([2, 1], 2, 2, [5, 0, 1, 2, 3, 4])],
    ['Sprite run overflow', encoded(0, 4, 1)],
    ['Truncated transparent run', encoded(1, 2, 3, 0)],
    ['Sprite transparent run overflow', encoded(1, 0, 4)],
    ['Incomplete sprite pixels', encoded(1, 2, 3)],
])('%s', (message, bytes) => expect(() => readSprite(bytes)).toThrow(new Error(message)));
