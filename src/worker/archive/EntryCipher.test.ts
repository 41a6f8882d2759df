/*
 * Checks which 8-byte blocks of an entry the cipher changes, and what it turns them into. A buffer
 * with a repeatable pattern is decoded in place and compared with a copy made before. The
 * resulting values are checked against a full DES run and a hand-made shuffled block.
 */
import { expect, test } from 'vitest';
import { EntryCipher } from './EntryCipher';

const SHUFFLE = { order: [1, 2, 3, 4, 5, 6, 0], exchangedPairs: [[0x10, 0x99]] as const };

/** The numbers of the 8-byte blocks that differ. */
function changedBlocks(before: Uint8Array, after: Uint8Array): number[] {
    const changed = new Set<number>();
    for (const [i, byte] of after.entries()) if (byte !== before[i]) changed.add(i >> 3);
    return [...changed];
}

const countUp = (length: number) => Uint8Array.from({ length }, (_, i) => (i * 7) % 251);

test('sixteen rounds, with the halves exchanged after each, are DES with a key of zeros', () => {
    const cipher = new EntryCipher();
    const block = new Uint8Array(8);
    // In the stored order of bits, the two halves that DES exchanges are the even and the odd bits.
    const exchangeHalves = () => {
        for (const [i, byte] of block.entries()) block[i] = ((byte & 0x55) << 1) | ((byte & 0xaa) >> 1);
    };
    for (let round = 0; round < 16; round++) {
        cipher.decodeHeader(block, block.length);
        exchangeHalves();
    }
    // DES leaves out the exchange after its last round, so this second one undoes the loop's last.
    exchangeHalves();
    expect([...block]).toEqual([0x8c, 0xa6, 0x4d, 0xe9, 0xc1, 0xb1, 0x23, 0xa7]);
});

// 300 bytes hold 37 whole blocks, of which the first 20 count; 100 bytes hold 12, and the 4 bytes
// left over stay unchanged.
test.each([
    { name: 'the first 20 blocks', length: 300, blocks: 20 },
    { name: 'the whole blocks of a short entry', length: 100, blocks: 12 },
])('decodeHeader decrypts $name', ({ length, blocks }) => {
    const before = countUp(length);
    const after = before.slice();
    new EntryCipher().decodeHeader(after, length);
    expect(changedBlocks(before, after)).toEqual(Array.from({ length: blocks }, (_, i) => i));
});

test('decodeFull continues with every cycle-th block, and shuffles the eighth and then every seventh of the others', () => {
    const before = countUp(50 * 8);
    const after = before.slice();
    // A size of three digits means that every fourth block is encrypted.
    new EntryCipher(SHUFFLE).decodeFull(after, after.length, 400);
    // Multiples of 4 are decrypted. Blocks 21, 22, 23, 25, 26, 27 and 29 are the seven passed over
    // before 30 is shuffled; six more come before 39, and again before 49.
    expect(changedBlocks(before, after).slice(20)).toEqual([20, 24, 28, 30, 32, 36, 39, 40, 44, 48, 49]);
});

test('a shuffled block has its bytes moved and its last byte replaced', () => {
    const bytes = countUp(31 * 8);
    bytes.set([0, 1, 2, 3, 4, 5, 6, 0x99], 30 * 8);
    new EntryCipher(SHUFFLE).decodeFull(bytes, bytes.length, 248);
    expect([...bytes.slice(30 * 8)]).toEqual([1, 2, 3, 4, 5, 6, 0, 0x10]);
});

test('an entry with shuffled blocks is refused while the operator has not filled in their values', () => {
    // An explicit `undefined` selects the default, `CIPHER_SHUFFLE`, so this test depends on that
    // constant being unset. The first block to be shuffled is number 30, which 30 blocks don't
    // reach.
    const cipher = new EntryCipher(undefined);
    expect(() => cipher.decodeFull(countUp(30 * 8), 30 * 8, 240)).not.toThrow();
    expect(() => cipher.decodeFull(countUp(31 * 8), 31 * 8, 248)).toThrow(/not filled in/);
});
