import { ByteWriter } from '../writers/ByteWriter';
import { BitWriter, RangeEncoder } from './RangeEncoder';
import { SymbolTally } from './SymbolTally';

/** Lengths of the runs with the literal symbols 60 to 63 and the zero symbols 252 to 255. */
const LONG_LITERAL_RUNS = [128, 256, 512, 1024];
const LONG_ZERO_RUNS = [514, 1026, 2050, 3074];
const FIRST_LONG_LITERAL = 60;
const FIRST_LONG_ZERO = 252;
const SHORTEST_ZERO_RUN = 3;

interface Band {
    readonly width: number;
    readonly height: number;
    /** The position of each coefficient in the plane, row by row. */
    readonly places: readonly number[];
}

interface Plane {
    readonly width: number;
    readonly height: number;
    /** The plane's coefficients. In the detail bands, they are multiples of the quantiser. */
    readonly coefficients: Int16Array;
    readonly quantiser: number;
    /** The first plane tells for each row whether it has horizontal detail. */
    readonly mask?: readonly number[];
}

interface Streams {
    readonly coded: RangeEncoder;
    readonly raw: BitWriter;
}

/** The lowest band, then the twelve detail bands in stored order. */
export function listBands(planeWidth: number, planeHeight: number): Band[] {
    const band = (step: number, right: number, down: number): Band => {
        const [width, height] = [planeWidth / step, planeHeight / step];
        const places = Array.from(
            { length: width * height },
            (_, i) => (Math.floor(i / width) + down / 2) * step * planeWidth + right * width + (i % width),
        );
        return { width, height, places };
    };
    return [band(16, 0, 0), ...[16, 8, 4, 2].flatMap((step) => [band(step, 1, 0), band(step, 0, 1), band(step, 1, 1)])];
}

const countDigits = (value: number) => Math.min(32 - Math.clz32(value), 15);
const findLargest = (values: readonly number[]) => values.reduce((most, value) => Math.max(most, Math.abs(value)), 0);

function writeSigned({ coded, raw }: Streams, tally: SymbolTally | undefined, value: number, largest: number): void {
    if (!tally?.write(coded, Math.abs(value))) coded.writeValue(Math.abs(value), largest + 1);
    if (value !== 0) raw.write(value < 0 ? 1 : 0);
}

/** Writes whether all values of the band are equal and, if they are, that value. Returns whether they are. */
function writeIfConstant(raw: BitWriter, values: readonly number[]): boolean {
    // A lone coefficient is not taken for constant, unless it is 0.
    const isConstant = values.every((value) => value === (values.length > 1 ? values[0] : 0));
    raw.write(isConstant ? 1 : 0);
    if (isConstant) raw.write(values[0], 16);
    return isConstant;
}

function writeLowestBand(streams: Streams, values: readonly number[], width: number): void {
    if (writeIfConstant(streams.raw, values)) return;
    const predict = (i: number) => {
        if (i < width) return values[i - 1];
        return i % width === 0 ? values[i - width] : Math.trunc((values[i - 1] + values[i - width]) / 2);
    };
    const errors = values.slice(1).map((value, i) => value - predict(i + 1));
    const largest = findLargest(errors);
    const tally = new SymbolTally(largest + 1);
    streams.raw.write(largest, 16);
    streams.raw.write(values[0], 16);
    for (const error of errors) writeSigned(streams, tally, error, largest);
}

/** Adds up the four neighbours that a decoder already knows. In the first row, these are only the ones to the left. */
function sumNeighbours(values: readonly number[], width: number, i: number): number {
    const column = i % width;
    const size = (at: number) => Math.abs(values[Math.max(at, 0)]);
    const above = size(i < width ? i - 2 : i - width);
    const left = column === 0 ? above : size(i - 1);
    const aboveLeft = column === 0 ? above : size(i < width ? i - 3 : i - width - 1);
    const aboveRight = column === width - 1 || i < width ? left : size(i - width + 1);
    return left + aboveLeft + above + aboveRight;
}

/** The longest run that one symbol can tell, of at most `length`, and that symbol. */
function fitRun(length: number, longRuns: readonly number[], firstLong: number, saved: number): [number, number] {
    const long = longRuns.findLastIndex((run) => run <= length);
    if (long >= 0) return [longRuns[long], firstLong + long];
    const symbol = Math.min(length - saved, firstLong - 1);
    return symbol > 0 ? [symbol + saved, symbol] : [0, 0];
}

function writeDetailBand(streams: Streams, values: readonly number[], width: number, quantiser: number): void {
    const { coded, raw } = streams;
    const steps = values.map((value) => value / quantiser);
    raw.write(quantiser, 16);
    if (writeIfConstant(raw, steps)) return;
    const largest = findLargest(steps);
    const magnitudes = Array.from({ length: countDigits(largest * quantiser) + 1 }, () => new SymbolTally(largest + 1));
    const [literalRuns, zeroRuns] = [new SymbolTally(64), new SymbolTally(256)];
    const countZeros = (from: number, most: number) => {
        let count = 0;
        while (count < most && steps[from + count] === 0) count++;
        return count;
    };
    raw.write(largest, 16);
    writeSigned(streams, undefined, steps[0], largest);
    for (let at = 1; at < steps.length; ) {
        let end = at;
        while (end < steps.length && countZeros(end, SHORTEST_ZERO_RUN) < SHORTEST_ZERO_RUN) end++;
        const [literals, literalSymbol] = fitRun(end - at, LONG_LITERAL_RUNS, FIRST_LONG_LITERAL, 0);
        const [zeros, zeroSymbol] = fitRun(countZeros(at + literals, Infinity), LONG_ZERO_RUNS, FIRST_LONG_ZERO, 2);
        if (!literalRuns.write(coded, literalSymbol)) raw.write(literalSymbol, 6);
        if (!zeroRuns.write(coded, zeroSymbol)) raw.write(zeroSymbol, 8);
        for (let i = at; i < at + literals; i++)
            writeSigned(streams, magnitudes[countDigits(sumNeighbours(values, width, i) >> 2)], steps[i], largest);
        at += literals + zeros;
    }
}

function writeMask(coded: RangeEncoder, mask: readonly number[]): void {
    const plainRows = mask.filter((flag) => flag === 0).length;
    coded.writeValue(plainRows, mask.length + 1);
    for (const flag of mask)
        coded.narrow(flag ? plainRows : 0, flag ? mask.length - plainRows : plainRows, mask.length);
}

/** Packs one plane of a wavelet-coded texture without any loss. */
export function packPlane({ width, height, coefficients, quantiser, mask }: Plane): Uint8Array {
    const streams = { coded: new RangeEncoder(), raw: new BitWriter() };
    const valuesOf = (band: Band) => band.places.map((place) => coefficients[place]);
    const [lowest, ...details] = listBands(width, height);
    writeLowestBand(streams, valuesOf(lowest), lowest.width);
    for (const band of details) writeDetailBand(streams, valuesOf(band), band.width, quantiser);
    if (mask) writeMask(streams.coded, mask);
    const [coded, raw] = [streams.coded.finish(), streams.raw.finish()];
    return new ByteWriter().u32(coded.length).u32(raw.length).bytes(coded).bytes(raw).finish();
}
