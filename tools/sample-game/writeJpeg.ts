/*
 * Encodes a picture as a JPEG with three channels at full resolution. Tables and headers go out
 * first; then each 8 by 8 block passes through readChannel, transformBlock, a division by the
 * channel's steps, and writeBlock, which turns the numbers into codes. A single BitWriter runs
 * through all blocks, because codes do not end at byte borders, and it must be finished before the
 * end marker is written. A decoder rebuilds the codes from the same tables that assignCodes uses
 * here.
 */
import { ByteWriter } from './ByteWriter';
import type { Picture } from './Picture';

/** Order in which the 64 coefficients of a block are stored. */
const ZIGZAG = [
    0, 1, 8, 16, 9, 2, 3, 10, 17, 24, 32, 25, 18, 11, 4, 5, 12, 19, 26, 33, 40, 48, 41, 34, 27, 20, 13, 6, 7, 14, 21,
    28, 35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51, 58, 59, 52, 45, 38, 31, 39, 46, 53, 60, 61, 54,
    47, 55, 62, 63,
];
const LONG_RUN = 0xf0;
const END_OF_BLOCK = 0x00;

/** How many codes have 1 to 16 bits, and the symbols that they stand for, shortest code first. */
interface CodeTable {
    readonly lengths: readonly number[];
    readonly symbols: readonly number[];
}

/** The size in bits of a block's change in brightness. */
const DC_TABLE: CodeTable = {
    lengths: [0, 1, 5, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0],
    symbols: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11],
};

/** A run of zeros (high digit) before a coefficient of so many bits (low digit); short runs of small ones lead. */
function createAcTable(): CodeTable {
    const symbols = [END_OF_BLOCK, LONG_RUN];
    for (let run = 0; run < 16; run++) for (let size = 1; size <= 10; size++) symbols.push((run << 4) | size);
    // Ranks the symbols, lowest first for the shortest codes. Run 0 with size 3 gets 3, the end of
    // a block 3.5, run 0 with size 4 gets 4, and run 1 with size 1 gets 4.3.
    const rarity = (symbol: number) => {
        const [run, size] = [symbol >> 4, symbol & 15];
        if (size === 0) return symbol === END_OF_BLOCK ? 3.5 : 11;
        return run === 0 ? size : size + 2.9 + 0.4 * run * size;
    };
    symbols.sort((a, b) => rarity(a) - rarity(b));
    // The counts add up to 162, the number of symbols: 16 runs times 10 sizes, and the two special
    // ones.
    return { lengths: [0, 2, 1, 3, 3, 2, 4, 3, 5, 5, 4, 4, 0, 0, 1, 125], symbols };
}

type Codes = ReadonlyMap<number, { readonly code: number; readonly bits: number }>;

/**
 * Codes of one length count upward, and a zero bit is appended for the next length. From DC_TABLE,
 * size 0 gets 00, sizes 1 to 5 get 010 to 110, and size 6 gets 1110.
 */
function assignCodes({ lengths, symbols }: CodeTable): Codes {
    const codes = new Map<number, { code: number; bits: number }>();
    let code = 0;
    for (const [i, count] of lengths.entries()) {
        for (let k = 0; k < count; k++) codes.set(symbols[codes.size], { code: code++, bits: i + 1 });
        code <<= 1;
    }
    return codes;
}

class BitWriter {
    private held = 0;
    private heldBits = 0;

    private readonly out: ByteWriter;

    constructor(out: ByteWriter) {
        this.out = out;
    }

    write(value: number, bits: number): void {
        for (let i = bits - 1; i >= 0; i--) {
            this.held = (this.held << 1) | ((value >> i) & 1);
            if (++this.heldBits < 8) continue;
            this.out.u8(this.held);
            if (this.held === 0xff) this.out.u8(0); // else it would read as a marker
            this.held = 0;
            this.heldBits = 0;
        }
    }

    finish(): void {
        // Fills the last byte with ones; at most 7 are missing, as many as 0x7f has.
        if (this.heldBits > 0) this.write(0x7f, 8 - this.heldBits);
    }
}

const COSINES = Float32Array.from({ length: 64 }, (_, i) => {
    const [u, x] = [i >> 3, i & 7];
    return Math.cos(((2 * x + 1) * u * Math.PI) / 16) * (u === 0 ? Math.SQRT1_2 : 1) * 0.5;
});

/**
 * Transforms the rows first and then the columns, which takes 2 * 512 products where a direct sum
 * would take 4096.
 */
function transformBlock(samples: Float32Array): Float32Array {
    const rows = new Float32Array(64);
    const result = new Float32Array(64);
    for (let y = 0; y < 8; y++)
        for (let u = 0; u < 8; u++)
            for (let x = 0; x < 8; x++) rows[y * 8 + u] += samples[y * 8 + x] * COSINES[u * 8 + x];
    for (let v = 0; v < 8; v++)
        for (let u = 0; u < 8; u++)
            for (let y = 0; y < 8; y++) result[v * 8 + u] += rows[y * 8 + u] * COSINES[v * 8 + y];
    return result;
}

/** Brightness and the two colour differences of one pixel, brightness around 0. */
function readChannel(data: Uint8Array, at: number, channel: number): number {
    const [red, green, blue] = [data[at], data[at + 1], data[at + 2]];
    if (channel === 0) return 0.299 * red + 0.587 * green + 0.114 * blue - 128;
    if (channel === 1) return -0.1687 * red - 0.3313 * green + 0.5 * blue;
    return 0.5 * red - 0.4187 * green - 0.0813 * blue;
}

function writeCoefficient(bits: BitWriter, codes: Codes, run: number, value: number): void {
    const size = value === 0 ? 0 : 32 - Math.clz32(Math.abs(value));
    const { code, bits: length } = codes.get((run << 4) | size)!;
    bits.write(code, length);
    // The first bit tells the sign: 5 has size 3 and is written as 101, while -5 becomes -5 + 8 -
    // 1 = 2, which is 010.
    bits.write(value < 0 ? value + (1 << size) - 1 : value, size);
}

function writeBlock(bits: BitWriter, coefficients: Int32Array, previousDc: number, dc: Codes, ac: Codes): void {
    writeCoefficient(bits, dc, 0, coefficients[0] - previousDc);
    let last = 63;
    while (last > 0 && coefficients[last] === 0) last--;
    let run = 0;
    for (let i = 1; i <= last; i++) {
        // After 15 zeros a further one is written like a coefficient, with size 0, which gives
        // LONG_RUN.
        if (coefficients[i] === 0 && run < 15) {
            run++;
            continue;
        }
        writeCoefficient(bits, ac, run, coefficients[i]);
        run = 0;
    }
    // A block that reaches coefficient 63 is full, so it gets no end code.
    if (last < 63) writeCoefficient(bits, ac, 0, 0);
}

function writeTables(w: ByteWriter, steps: readonly Uint8Array[], tables: readonly CodeTable[]): void {
    // The length counts its own two bytes: 67 is 2 + 1 + 64, and 19 is 2 + 1 + 16.
    const marker = (code: number, length: number) => w.bytes([0xff, code, length >> 8, length & 255]);
    for (const [i, table] of steps.entries()) marker(0xdb, 67).u8(i).bytes(table);
    for (const [i, { lengths, symbols }] of tables.entries())
        marker(0xc4, 19 + symbols.length)
            .u8(i << 4)
            .bytes(lengths)
            .bytes(symbols);
}

/** A plain JPEG; coarseness 1 keeps nearly everything, 6 is small and soft. Sides are multiples of 8. */
export function writeJpeg({ width, height, data }: Picture, coarseness = 3): Uint8Array<ArrayBuffer> {
    // The steps are in zigzag order, as the file stores them, and grow with the frequency. At
    // coarseness 3 those for brightness go from 4 to 38, those for colour from 7 to 74.
    const steps = [1, 2].map((factor) =>
        Uint8Array.from(ZIGZAG, (at) => 2 + Math.round(((at >> 3) + (at & 7) + 1) * coarseness * factor * 0.8)),
    );
    const acTable = createAcTable();
    const w = new ByteWriter().bytes([0xff, 0xd8]);
    writeTables(w, steps, [DC_TABLE, acTable]);
    w.bytes([0xff, 0xc0, 0, 17, 8, height >> 8, height & 255, width >> 8, width & 255, 3]);
    // Each channel has its number, 0x11 for full resolution, and its table of steps: 0 for
    // brightness, 1 for both colours.
    w.bytes([1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1]);
    w.bytes([0xff, 0xda, 0, 12, 3, 1, 0, 2, 0, 3, 0, 0, 63, 0]);

    const bits = new BitWriter(w);
    const [dc, ac] = [assignCodes(DC_TABLE), assignCodes(acTable)];
    const previousDc = [0, 0, 0];
    const samples = new Float32Array(64);
    for (let top = 0; top < height; top += 8)
        for (let left = 0; left < width; left += 8)
            for (let channel = 0; channel < 3; channel++) {
                for (let i = 0; i < 64; i++) {
                    const at = ((top + (i >> 3)) * width + left + (i & 7)) * 4;
                    samples[i] = readChannel(data, at, channel);
                }
                const transformed = transformBlock(samples);
                const step = steps[Math.min(channel, 1)];
                // The steps are already in zigzag order, hence `i` for them and `at` for the
                // transformed block.
                const coefficients = Int32Array.from(ZIGZAG, (at, i) => Math.round(transformed[at] / step[i]));
                writeBlock(bits, coefficients, previousDc[channel], dc, ac);
                previousDc[channel] = coefficients[0];
            }
    bits.finish();
    return w.bytes([0xff, 0xd9]).finish();
}
