/*
 * Expands a compressed section into bytes by replaying literals and copies from an
 * arithmetic-coded stream. Three block headers come first, followed by one bitstream that a single
 * decoder reads through all blocks. Each block that isn't empty gets fresh models sized by its own
 * header, and it starts where the previous one really stopped. Sizes are checked before the output
 * is allocated, and the final position must match the expected size exactly.
 */
import { readU32InRange } from '../container/pointers';
import type { GR2Section } from '../container/readGR2Header';
import { ArithDecoder } from './ArithDecoder';
import { ArithModel, type ArithOptions } from './ArithModel';

export const MAX_EXPANDED_BYTES = 268_435_456;
const MAX_RATIO = 1024;
const BLOCK_HEADER_BYTES = 12;
const BITSTREAM_OFFSET = 3 * BLOCK_HEADER_BYTES;
const LITERAL = 0;
/**
 * Symbol 0 is a literal, 1 to 60 stand for copies of 2 to 61 bytes, and 61 to 64 select an entry
 * of `LONG_LENGTHS`.
 */
const LENGTH_SYMBOLS = 65;
const FIRST_LONG_SYMBOL = 61;
const LONG_LENGTHS = [128, 192, 256, 512];
/** A copy's distance is coded in two parts: its remainder and its quotient by this number. */
const LOW_OFFSETS = 4;

/**
 * `ArithModel` throws this error too, through `SECTION_MODEL`. The class isn't exported, so other
 * modules can recognise it only by its name.
 */
class DecompressionError extends Error {
    override readonly name = 'DecompressionError';
}

export const SECTION_MODEL: ArithOptions = {
    name: 'gr2lz',
    maxAlphabet: 2_097_152,
    ErrorKind: DecompressionError,
    isStrict: true,
};

const readBlockHeader = (stored: Uint8Array, at: number) => ({
    max_offset_and_byte: readU32InRange(stored, at, false),
    uniq_offset_and_byte: readU32InRange(stored, at + 4, false),
    uniq_lens: readU32InRange(stored, at + 8, false),
});

type Gr2LzBlockHeader = Readonly<ReturnType<typeof readBlockHeader>>;

/**
 * A header word holds two numbers: the lower 9 bits for bytes, the upper 23 for offsets. 0x2100
 * gives 256 and 16.
 */
const bytePart = (word: number) => word & 0x1ff;
const offsetPart = (word: number) => word >>> 9;

function createBlockState({ max_offset_and_byte, uniq_offset_and_byte, uniq_lens }: Gr2LzBlockHeader) {
    const createModel = (alphabetSize: number) => new ArithModel(alphabetSize, SECTION_MODEL);
    // `uniq_lens` holds four sizes of one byte, highest byte first, each for 16 previous symbols:
    // 0 to 15 use the top byte. Symbol 64 would be in a fifth group, so `Math.min` keeps it in the
    // last.
    const lengthUnique = (previous: number) => (uniq_lens >>> (24 - 8 * Math.min(previous >> 4, 3))) & 0xff;
    // With fewer than four possible distances, there are also fewer remainders: 3 gives 3, while
    // 16 gives 4.
    const max_offset_low = Math.min(offsetPart(max_offset_and_byte), LOW_OFFSETS);
    return {
        max_bytes: bytePart(max_offset_and_byte),
        max_offsets: offsetPart(max_offset_and_byte),
        max_offset_low,
        bytes: createModel(bytePart(uniq_offset_and_byte)),
        /** Models for the length of a copy, chosen by the previous length symbol. */
        lengths: Array.from({ length: LENGTH_SYMBOLS }, (_, previous) => createModel(lengthUnique(previous))),
        offset_low: createModel(max_offset_low),
        offset_high: createModel(offsetPart(uniq_offset_and_byte)),
    };
}

type Gr2LzBlockState = Readonly<ReturnType<typeof createBlockState>>;

/**
 * Decodes one block and returns the position after it. A last copy may go beyond the block, but nothing is written
 * beyond the output.
 */
function decodeGr2LzBlock(
    state: Gr2LzBlockState,
    decoder: ArithDecoder,
    output: Uint8Array,
    start: number,
    end: number,
): number {
    let position = start;
    // The previous symbol selects the next length model, so it must outlive each round. Every
    // block starts as if a literal came before it.
    let symbol = LITERAL;
    while (position < end) {
        symbol = state.lengths[symbol].decodeSymbol(decoder, LENGTH_SYMBOLS);
        if (symbol === LITERAL) {
            const value = state.bytes.decodeSymbol(decoder, state.max_bytes);
            if (value < 0 || value > 0xff) throw new DecompressionError(`gr2lz invalid literal ${value}`);
            output[position++] = value;
            continue;
        }
        // The quotient's range grows with the bytes written since the block's start. After 10
        // bytes with `max_offsets` 16 it has 3 values, 0 to 2.
        const highRange = Math.floor(Math.min(state.max_offsets, position - start) / LOW_OFFSETS) + 1;
        const low = state.offset_low.decodeSymbol(decoder, state.max_offset_low);
        const high = state.offset_high.decodeSymbol(decoder, highRange);
        const distance = low + 1 + LOW_OFFSETS * high;
        // The coded range is coarser than the real one: after those 10 bytes, remainder 3 and
        // quotient 2 give 12. A remainder of -1, from a header that allows no distances, can give
        // 0. Neither points at a written byte.
        if (distance <= 0 || distance > position) {
            throw new DecompressionError(`gr2lz invalid copy distance ${distance}`);
        }
        const length = symbol < FIRST_LONG_SYMBOL ? symbol + 1 : LONG_LENGTHS[symbol - FIRST_LONG_SYMBOL];
        // Only the writing stops at the output's end. `position` still grows by the full length,
        // so the caller's size check notices a copy that goes too far.
        const stop = Math.min(position + length, output.length);
        // Copies byte by byte: a copy that is longer than its distance repeats itself.
        for (let i = position; i < stop; i++) output[i] = output[i - distance];
        position += length;
    }
    return position;
}

/**
 * Expands a compressed section. Its 32-bit, 16-bit and 8-bit data are three blocks in one stream, each with its own
 * models.
 */
export function decompressGr2Lz(
    { expanded_size, first_16bit, first_8bit }: Pick<GR2Section, 'expanded_size' | 'first_16bit' | 'first_8bit'>,
    stored: Uint8Array,
): Uint8Array {
    // Returns before the header check, so an empty section needs no stored bytes at all.
    if (expanded_size === 0) return new Uint8Array(0);
    if (stored.length < BITSTREAM_OFFSET) throw new DecompressionError('gr2lz data too short for 3 block headers');
    if (expanded_size > MAX_EXPANDED_BYTES || expanded_size > MAX_RATIO * stored.length) {
        const caps = `${MAX_EXPANDED_BYTES} B / ${MAX_RATIO}× of ${stored.length} B`;
        throw new DecompressionError(`gr2lz expanded_size ${expanded_size} exceeds cap (${caps})`);
    }
    const decoder = new ArithDecoder(stored, BITSTREAM_OFFSET);
    const output = new Uint8Array(expanded_size);
    // The borders must never fall, and none may exceed the output. With 100 bytes, `first_16bit`
    // 40 and `first_8bit` 20 they are 0, 40, 40 and 100, so the 16-bit block is empty.
    const borders = [0, first_16bit, Math.max(first_16bit, first_8bit), expanded_size].map((border) =>
        Math.min(border, expanded_size),
    );
    let position = 0;
    for (let block = 0; block < 3; block++) {
        // An empty block takes no bits from the stream, but its header keeps its place, which is
        // why headers are found by block number.
        if (borders[block + 1] <= borders[block]) continue;
        const state = createBlockState(readBlockHeader(stored, block * BLOCK_HEADER_BYTES));
        position = decodeGr2LzBlock(state, decoder, output, position, borders[block + 1]);
    }
    if (position !== expanded_size) {
        throw new DecompressionError(`gr2lz decompressed ${position}, expected ${expanded_size}`);
    }
    return output;
}
