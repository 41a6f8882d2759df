/*
 * Packs bytes as literals and copies of earlier bytes, coded with adaptive frequencies. A block's
 * steps are found first, then measured, and only then written, because the header has to give the
 * alphabet sizes before the stream. All blocks share one range encoder, but each starts with fresh
 * tallies and copies only from its own bytes.
 */
import { ByteWriter } from '../writers/ByteWriter';
import { RangeEncoder } from './RangeEncoder';
import { SymbolTally } from './SymbolTally';

const LENGTH_SYMBOLS = 65;
const LONGEST_SHORT_COPY = 61;
/** Lengths of the copies with the symbols 61 to 64. */
const LONG_COPIES = [128, 192, 256, 512];
const SHORTEST_COPY = 3;
const WINDOW_BYTES = 65_536;
const TRIED_PLACES = 24;
/** The most by which a section may grow when it is unpacked. The game refuses more. */
const MAX_EXPANSION = 1024;

export type LzStep =
    | { readonly kind: 'literal'; readonly byte: number }
    | { readonly kind: 'copy'; readonly length: number; readonly distance: number };

interface LzBlock {
    readonly steps: readonly LzStep[];
    readonly byteRange: number;
    readonly maxOffset: number;
    readonly uniqueBytes: number;
    readonly uniqueOffsets: number;
    /** Number of different length symbols, for previous length symbols from 0, 16, 32 and 48 on. */
    readonly uniqueLengths: readonly number[];
}

/**
 * A literal is 0, and copies of 3 to 61 bytes become 2 to 60. Beyond that only the four long
 * lengths have a symbol, so findSteps must round any other length down.
 */
function lengthSymbol(step: LzStep): number {
    if (step.kind === 'literal') return 0;
    return step.length > LONGEST_SHORT_COPY ? LONGEST_SHORT_COPY + LONG_COPIES.indexOf(step.length) : step.length - 1;
}

const lengthGroup = (previousSymbol: number) => Math.min(previousSymbol >> 4, 3);

/**
 * Finds the copies of a block. It always takes the longest copy among the latest places that begin with the same three
 * bytes.
 */
function findSteps(bytes: Uint8Array, start: number, end: number): LzStep[] {
    const steps: LzStep[] = [];
    const places = new Map<number, number[]>();
    // Past the end of the array, missing bytes count as 0 in the key. That can only suggest a
    // false place, as the comparison below stops at the block's end.
    const keyAt = (at: number) => bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16);
    for (let at = start; at < end; ) {
        const longest = Math.min(end - at, LONG_COPIES[3]);
        let best = { length: 0, distance: 0 };
        for (const from of places.get(keyAt(at))?.slice(-TRIED_PLACES) ?? []) {
            if (at - from > WINDOW_BYTES) continue;
            let length = 0;
            // The source may run into the bytes being written: after one literal 7, six more 7s
            // are a single copy at distance 1.
            while (length < longest && bytes[from + length] === bytes[at + length]) length++;
            // Places come in rising order, so on a tie the later one wins and gives the smaller
            // distance.
            if (length >= best.length) best = { length, distance: at - from };
        }
        // A match of 200 bytes is cut to 192 and one of 100 to 61; the rest is left to the next
        // step.
        const length = LONG_COPIES.findLast((long) => long <= best.length) ?? Math.min(best.length, LONGEST_SHORT_COPY);
        const isCopy = length >= SHORTEST_COPY;
        steps.push(isCopy ? { kind: 'copy', length, distance: best.distance } : { kind: 'literal', byte: bytes[at] });
        // Bytes inside a copy are recorded too, so that later copies can begin there.
        for (const next = at + (isCopy ? length : 1); at < next; at++)
            if (!places.get(keyAt(at))?.push(at)) places.set(keyAt(at), [at]);
    }
    return steps;
}

/** Describes a block with the smallest alphabets that fit its steps. */
export function describeBlock(steps: readonly LzStep[]): LzBlock {
    const bytes = new Set<number>();
    const offsets = new Set<number>();
    const lengths = Array.from({ length: 4 }, () => new Set<number>());
    let [previous, maxOffset] = [0, 0];
    for (const step of steps) {
        // Must follow the same order as writeSteps, which picks its tally by the symbol before,
        // starting from 0.
        lengths[lengthGroup(previous)].add(lengthSymbol(step));
        previous = lengthSymbol(step);
        if (step.kind === 'literal') bytes.add(step.byte);
        else {
            offsets.add((step.distance - 1) >> 2);
            maxOffset = Math.max(maxOffset, step.distance);
        }
    }
    return {
        steps,
        byteRange: Math.max(-1, ...bytes) + 1,
        maxOffset,
        uniqueBytes: bytes.size,
        uniqueOffsets: offsets.size,
        uniqueLengths: lengths.map((symbols) => symbols.size),
    };
}

function writeSteps(encoder: RangeEncoder, block: LzBlock): void {
    const lowRange = Math.min(block.maxOffset, 4);
    // A tally drops its escape once it has seen this many values. The count covers a whole group
    // of previous symbols, so it may be too high for one tally, but never too low, which would
    // leave a new value without a code.
    const lengths = Array.from(
        { length: LENGTH_SYMBOLS },
        (_, previous) => new SymbolTally(block.uniqueLengths[lengthGroup(previous)]),
    );
    const [bytes, lows, highs] = [block.uniqueBytes, lowRange, block.uniqueOffsets].map((n) => new SymbolTally(n));
    let [previous, written] = [0, 0];
    for (const step of block.steps) {
        lengths[previous].writeWithin(encoder, lengthSymbol(step), LENGTH_SYMBOLS);
        previous = lengthSymbol(step);
        if (step.kind === 'literal') {
            bytes.writeWithin(encoder, step.byte, block.byteRange);
            written++;
        } else {
            lows.writeWithin(encoder, (step.distance - 1) & 3, lowRange);
            // No distance exceeds the bytes written so far in the block. After 10 bytes, distance
            // 10 splits into low 1 and high 2, within a range of 3.
            highs.writeWithin(encoder, (step.distance - 1) >> 2, (Math.min(block.maxOffset, written) >> 2) + 1);
            written += step.length;
        }
    }
}

/** The three headers and the one stream of a section's blocks. */
export function writeLzBlocks(blocks: readonly LzBlock[]): Uint8Array {
    const w = new ByteWriter();
    const encoder = new RangeEncoder();
    for (const block of blocks) {
        // The range can reach 256, which takes nine bits, hence the factor 512.
        w.u32(block.maxOffset * 512 + block.byteRange);
        w.u32(block.uniqueOffsets * 512 + block.uniqueBytes);
        w.bytes(block.uniqueLengths.toReversed());
        writeSteps(encoder, block);
    }
    return w.bytes(encoder.finish()).finish();
}

/** A section's stored bytes. Its 32-bit, 16-bit and 8-bit data are packed as a block each. */
export function packGr2Lz(bytes: Uint8Array, first16Bit = 0, first8Bit = 0): Uint8Array {
    // With both defaults of 0, the first two blocks are empty and the third takes everything. The
    // bounds must not fall.
    const bounds = [0, first16Bit, first8Bit, bytes.length];
    const stored = writeLzBlocks([0, 1, 2].map((i) => describeBlock(findSteps(bytes, bounds[i], bounds[i + 1]))));
    // 1,048,576 bytes need at least 1024 stored ones, so a stream of 700 gets 324 zeros behind it.
    const missing = Math.ceil(bytes.length / MAX_EXPANSION) - stored.length;
    return new ByteWriter().bytes(stored).zeros(Math.max(missing, 0)).finish();
}
