/*
 * Checks the section decompressor with small handmade streams and the adaptive model on its own.
 * The streams use only the third block, so one header and one set of models decide each result.
 */
import { expect, test } from 'vitest';
import { fromHex } from '../../../../tools/testing/gr2Fixture';
import { ArithDecoder } from './ArithDecoder';
import { ArithModel } from './ArithModel';
import { decompressGr2Lz, SECTION_MODEL } from './decompressGr2Lz';

/**
 * The 24 zero bytes fill the first two block headers, so `text` starts with the third. `expand`
 * sets both borders to 0, which skips those two blocks.
 */
const lastBlock = (text: string) => fromHex('00'.repeat(24) + text);
const expand = (stored: Uint8Array, expanded_size: number) =>
    decompressGr2Lz({ expanded_size, first_16bit: 0, first_8bit: 0 }, stored);

const MILL = lastBlock('00210000 04020000 41414141 800DE25E 0A515755 3E030000');

test('decodes literals and copies that overlap themselves', () => {
    expect(new TextDecoder().decode(expand(MILL, 18))).toBe('millmillmill!!!!!!');
});

// Most cases sit right at a limit: 35 bytes are one short of three headers, and 49,153 is one more
// than 1024 × 48. With size 17, the last copy ends at 18.
test.each([
    [MILL.subarray(0, 35), 18, 'gr2lz data too short for 3 block headers'],
    [MILL, 49_153, 'gr2lz expanded_size 49153 exceeds cap (268435456 B / 1024× of 48 B)'],
    [MILL, 17, 'gr2lz decompressed 18, expected 17'],
    [lastBlock('00210000 04FEFFFF 41414141'), 1, 'gr2lz arith alphabet 8388607 exceeds cap 2097152'],
    [lastBlock('00000000 04020000 41414141'), 1, 'gr2lz invalid literal -1'],
    [lastBlock('00210000 04020000 41414141 FFFFFFFF FFFFFFFF'), 1, 'gr2lz invalid copy distance 4'],
    [lastBlock('00210000 00000000 00000000'), 9, 'gr2lz escape exceeded model capacity'],
])('reports what is wrong with damaged stream %#', (stored, size, message) => {
    expect(() => expand(stored, size)).toThrow(message);
});

// Fewer than six slots, escape included, get no bins. For 100 values, bins of 8 leave the shortest
// last bin, which starts at 15 × 8 = 120.
test.each([
    [3, 8, [0, 15, 0]],
    [100, 104, [8, 3, 120]],
])('the slots and bins of a model of %d values', (size, slots, bins) => {
    const { counts, totals, bin_size, bin_shift, last_bin_start } = new ArithModel(size, SECTION_MODEL);
    expect([counts.length, totals[15], [bin_size, bin_shift, last_bin_start]]).toEqual([slots, 3, bins]);
});

test('a model learns new values through its escape symbol, which is removed when all values are known', () => {
    // An empty stream reads as zeros, so the code always falls into the first slot, the escape.
    const decoder = new ArithDecoder(new Uint8Array(0), 0);
    const model = new ArithModel(2, SECTION_MODEL);
    model.decodeSymbol(decoder, 2);
    expect([...model.counts]).toEqual([4, 2, 0, 0]);
    model.decodeSymbol(decoder, 2);
    expect([[...model.counts], model.totals[15]]).toEqual([[0, 2, 2, 0], 4]);
});

test('a rescale removes rare values, moves the most frequent one forward and restores the escape symbol', () => {
    const model = new ArithModel(4, SECTION_MODEL);
    model.number = 4;
    model.counts.set([0, 1, 16_000, 1, 382]);
    model.values.set([0, 10, 20, 30, 40]);
    // This total triggers the rescale. Slots 1 and 3 are dropped, 16,000 and 382 are halved, and
    // the decoded value then adds one to 8000.
    model.totals[15] = 16_384;
    expect(model.decompress(new ArithDecoder(fromHex('01'), 0))).toBe(20);
    expect([[...model.counts.subarray(0, 5)], model.values[2], model.totals[15]]).toEqual([
        [2, 8001, 191, 0, 0],
        40,
        8194,
    ]);
});
