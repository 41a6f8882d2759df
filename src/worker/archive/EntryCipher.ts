import { CIPHER_SHUFFLE, type CipherShuffle } from './cipherShuffle';

const BLOCK_BYTES = 8;
/** The number of blocks at the start that are always encrypted. */
const HEADER_BLOCKS = 20;
/** Among the later blocks that aren't encrypted, the eighth and then every seventh are shuffled. */
const FIRST_SHUFFLE = 7;

// The tables of FIPS 46-3. They number the bits from 1, the highest bit of the first byte.

const INITIAL_PERMUTATION = [
    58, 50, 42, 34, 26, 18, 10, 2, 60, 52, 44, 36, 28, 20, 12, 4, 62, 54, 46, 38, 30, 22, 14, 6, 64, 56, 48, 40, 32, 24,
    16, 8, 57, 49, 41, 33, 25, 17, 9, 1, 59, 51, 43, 35, 27, 19, 11, 3, 61, 53, 45, 37, 29, 21, 13, 5, 63, 55, 47, 39,
    31, 23, 15, 7,
];
const FINAL_PERMUTATION = [
    40, 8, 48, 16, 56, 24, 64, 32, 39, 7, 47, 15, 55, 23, 63, 31, 38, 6, 46, 14, 54, 22, 62, 30, 37, 5, 45, 13, 53, 21,
    61, 29, 36, 4, 44, 12, 52, 20, 60, 28, 35, 3, 43, 11, 51, 19, 59, 27, 34, 2, 42, 10, 50, 18, 58, 26, 33, 1, 41, 9,
    49, 17, 57, 25,
];
const ROUND_PERMUTATION = [
    16, 7, 20, 21, 29, 12, 28, 17, 1, 15, 23, 26, 5, 18, 31, 10, 2, 8, 24, 14, 32, 27, 3, 9, 19, 13, 30, 6, 22, 11, 4,
    25,
];
/** The eight substitution boxes, each of four rows of sixteen. */
const SUBSTITUTIONS = [
    [
        14, 4, 13, 1, 2, 15, 11, 8, 3, 10, 6, 12, 5, 9, 0, 7, 0, 15, 7, 4, 14, 2, 13, 1, 10, 6, 12, 11, 9, 5, 3, 8, 4,
        1, 14, 8, 13, 6, 2, 11, 15, 12, 9, 7, 3, 10, 5, 0, 15, 12, 8, 2, 4, 9, 1, 7, 5, 11, 3, 14, 10, 0, 6, 13,
    ],
    [
        15, 1, 8, 14, 6, 11, 3, 4, 9, 7, 2, 13, 12, 0, 5, 10, 3, 13, 4, 7, 15, 2, 8, 14, 12, 0, 1, 10, 6, 9, 11, 5, 0,
        14, 7, 11, 10, 4, 13, 1, 5, 8, 12, 6, 9, 3, 2, 15, 13, 8, 10, 1, 3, 15, 4, 2, 11, 6, 7, 12, 0, 5, 14, 9,
    ],
    [
        10, 0, 9, 14, 6, 3, 15, 5, 1, 13, 12, 7, 11, 4, 2, 8, 13, 7, 0, 9, 3, 4, 6, 10, 2, 8, 5, 14, 12, 11, 15, 1, 13,
        6, 4, 9, 8, 15, 3, 0, 11, 1, 2, 12, 5, 10, 14, 7, 1, 10, 13, 0, 6, 9, 8, 7, 4, 15, 14, 3, 11, 5, 2, 12,
    ],
    [
        7, 13, 14, 3, 0, 6, 9, 10, 1, 2, 8, 5, 11, 12, 4, 15, 13, 8, 11, 5, 6, 15, 0, 3, 4, 7, 2, 12, 1, 10, 14, 9, 10,
        6, 9, 0, 12, 11, 7, 13, 15, 1, 3, 14, 5, 2, 8, 4, 3, 15, 0, 6, 10, 1, 13, 8, 9, 4, 5, 11, 12, 7, 2, 14,
    ],
    [
        2, 12, 4, 1, 7, 10, 11, 6, 8, 5, 3, 15, 13, 0, 14, 9, 14, 11, 2, 12, 4, 7, 13, 1, 5, 0, 15, 10, 3, 9, 8, 6, 4,
        2, 1, 11, 10, 13, 7, 8, 15, 9, 12, 5, 6, 3, 0, 14, 11, 8, 12, 7, 1, 14, 2, 13, 6, 15, 0, 9, 10, 4, 5, 3,
    ],
    [
        12, 1, 10, 15, 9, 2, 6, 8, 0, 13, 3, 4, 14, 7, 5, 11, 10, 15, 4, 2, 7, 12, 9, 5, 6, 1, 13, 14, 0, 11, 3, 8, 9,
        14, 15, 5, 2, 8, 12, 3, 7, 0, 4, 10, 1, 13, 11, 6, 4, 3, 2, 12, 9, 5, 15, 10, 11, 14, 1, 7, 6, 0, 8, 13,
    ],
    [
        4, 11, 2, 14, 15, 0, 8, 13, 3, 12, 9, 7, 5, 10, 6, 1, 13, 0, 11, 7, 4, 9, 1, 10, 14, 3, 5, 12, 2, 15, 8, 6, 1,
        4, 11, 13, 12, 3, 7, 14, 10, 15, 6, 8, 0, 5, 9, 2, 6, 11, 13, 8, 1, 4, 10, 7, 9, 5, 0, 15, 14, 2, 3, 12,
    ],
    [
        13, 2, 8, 4, 6, 15, 11, 1, 10, 9, 3, 14, 5, 0, 12, 7, 1, 15, 13, 8, 10, 3, 7, 4, 12, 5, 6, 11, 0, 14, 9, 2, 7,
        11, 4, 1, 9, 12, 14, 2, 0, 6, 10, 13, 15, 3, 5, 8, 2, 1, 14, 7, 4, 10, 8, 13, 15, 12, 9, 0, 3, 5, 6, 11,
    ],
];

/** Copies the bits that a table lists from `source` to `out`. */
function permute(source: Uint8Array, table: readonly number[], out: Uint8Array): void {
    out.fill(0);
    for (let i = 0; i < table.length; i++) {
        const bit = table[i]! - 1;
        if (source[bit >> 3]! & (0x80 >> (bit & 7))) out[i >> 3]! |= 0x80 >> (i & 7);
    }
}

/**
 * Replaces 32 bits, in groups of four with a neighbour on either side. This is the substitution of DES with a key of
 * zeros.
 */
function substitute(half: number): number {
    let result = 0;
    for (let box = 0; box < 8; box++) {
        // Moves the box's six bits to the low end; the two outer ones choose the row. JavaScript takes shift counts
        // modulo 32.
        const turn = 27 - box * 4;
        const six = ((half >>> turn) | (half << -turn)) & 63;
        const row = ((six >> 4) & 2) | (six & 1);
        result = (result << 4) | SUBSTITUTIONS[box]![row * 16 + ((six >> 1) & 15)]!;
    }
    return result;
}

/**
 * The distance between encrypted blocks after an entry's start. It depends on the number of digits in the packed size.
 */
function cycleOf(packSize: number): number {
    const digits = String(packSize).length;
    if (digits < 3) return 3;
    if (digits < 5) return digits + 1;
    return digits < 7 ? digits + 9 : digits + 15;
}

/** Decrypts archive entries in place. They are encrypted by a single DES round with a key of zeros. */
export class EntryCipher {
    private readonly permuted = new Uint8Array(BLOCK_BYTES);
    private readonly halves = new DataView(this.permuted.buffer);
    private readonly substituted = new Uint8Array(BLOCK_BYTES / 2);
    private readonly substitutedView = new DataView(this.substituted.buffer);
    private readonly round = new Uint8Array(BLOCK_BYTES / 2);

    private readonly shuffle: CipherShuffle | undefined;

    constructor(shuffle: CipherShuffle | undefined = CIPHER_SHUFFLE) {
        this.shuffle = shuffle;
    }

    /** Decrypts an entry of which only the start is encrypted. */
    decodeHeader(bytes: Uint8Array, length: number): void {
        const blocks = Math.min(HEADER_BLOCKS, Math.floor(length / BLOCK_BYTES));
        for (let block = 0; block < blocks; block++) this.transformBlock(bytes, block);
    }

    /**
     * Decrypts an entry that is encrypted throughout. Throws when it needs the values of `CIPHER_SHUFFLE` and they are
     * missing.
     */
    decodeFull(bytes: Uint8Array, length: number, packSize: number): void {
        this.decodeHeader(bytes, length);
        const cycle = cycleOf(packSize);
        const blocks = Math.floor(length / BLOCK_BYTES);
        let untilShuffle = FIRST_SHUFFLE;
        for (let block = HEADER_BLOCKS; block < blocks; block++) {
            if (block % cycle === 0) {
                this.transformBlock(bytes, block);
                continue;
            }
            if (untilShuffle === 0) {
                this.shuffleBlock(bytes.subarray(block * BLOCK_BYTES, (block + 1) * BLOCK_BYTES));
                untilShuffle = FIRST_SHUFFLE;
            }
            untilShuffle--;
        }
    }

    private transformBlock(bytes: Uint8Array, block: number): void {
        const { permuted, round } = this;
        const target = bytes.subarray(block * BLOCK_BYTES, (block + 1) * BLOCK_BYTES);
        permute(target, INITIAL_PERMUTATION, permuted);
        this.substitutedView.setUint32(0, substitute(this.halves.getUint32(BLOCK_BYTES / 2)));
        permute(this.substituted, ROUND_PERMUTATION, round);
        for (let i = 0; i < round.length; i++) permuted[i]! ^= round[i]!;
        permute(permuted, FINAL_PERMUTATION, target);
    }

    private shuffleBlock(block: Uint8Array): void {
        if (!this.shuffle) {
            throw new Error('its shuffled blocks need the values of the archive format, which are not filled in');
        }
        const { order, exchangedPairs } = this.shuffle;
        const enciphered = block.slice();
        for (const [to, from] of order.entries()) block[to] = enciphered[from]!;
        const pair = exchangedPairs.find((values) => values.includes(block[7]!));
        if (pair) block[7] = pair[0] === block[7] ? pair[1] : pair[0];
    }
}
