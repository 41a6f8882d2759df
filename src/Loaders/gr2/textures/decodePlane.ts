import { ArithDecoder } from '../codes/ArithDecoder';
import { ArithModel, type ArithOptions } from '../codes/ArithModel';
import { Gr2LzBitReader } from '../codes/Gr2LzBitReader';
import { readU32InRange } from '../container/pointers';

export const LEVELS = 4;
const PLANE_HEADER_BYTES = 8;
const TEXTURE_MODEL: ArithOptions = { name: 'igc', maxAlphabet: 8192, ErrorKind: Error, isStrict: false };

// The length of a run is coded in 6 or 8 bits. The last four codes of each kind stand for the long runs listed here.
const LITERAL_RUN_BITS = 6;
const FIRST_LONG_LITERAL_RUN = 60;
const LONG_LITERAL_RUNS = [128, 256, 512, 1024];
const ZERO_RUN_BITS = 8;
const FIRST_LONG_ZERO_RUN = 252;
const LONG_ZERO_RUNS = [514, 1026, 2050, 3074];
const MAX_EMPTY_RUNS = 64;
const MAX_CONTEXT = 15;

/** The two bit streams that all bands of a plane share. */
interface Streams {
    readonly coded: ArithDecoder;
    readonly raw: Gr2LzBitReader;
}

/** The place of a band's coefficients in their plane. */
interface Band {
    readonly offset: number;
    readonly width: number;
    readonly height: number;
    readonly stride: number;
}

interface DecodedPlane {
    /** The coefficients of all 13 bands, interleaved as the inverse passes need them. */
    readonly coefficients: Int16Array;
    /** Tells for each row whether it has horizontal detail. */
    readonly mask: Uint8Array | null;
    readonly nextOffset: number;
}

const createModel = (alphabetSize: number) => new ArithModel(alphabetSize, TEXTURE_MODEL);
const bitlen = (value: number) => Math.min(32 - Math.clz32(value), MAX_CONTEXT);
const readInt16 = (raw: Gr2LzBitReader) => (raw.get(16) << 16) >> 16;
const withSign = (raw: Gr2LzBitReader, magnitude: number) => (magnitude !== 0 && raw.get1() ? -magnitude : magnitude);

const readSigned = ({ coded, raw }: Streams, model: ArithModel) =>
    withSign(raw, model.decodeSymbol(coded, model.unique_values));

function readRunSymbol({ coded, raw }: Streams, model: ArithModel, escapeBits: number): number {
    const symbol = model.decompress(coded);
    return typeof symbol === 'number' ? symbol : model.setEscaped(symbol, raw.get(escapeBits));
}

function fillBand(plane: Int16Array, { offset, width, height, stride }: Band, value: number): void {
    for (let row = 0; row < height; row++) plane.fill(value, offset + row * stride, offset + row * stride + width);
}

/** Decodes the band of averages. Each value is stored as its difference from the neighbours to the left and above. */
function decodeLowestBand(streams: Streams, plane: Int16Array, band: Band): void {
    const { raw } = streams;
    const { width, height, stride } = band;
    if (raw.get1()) {
        fillBand(plane, band, readInt16(raw));
        return;
    }
    const model = createModel(raw.get(16) + 1);
    plane[0] = readInt16(raw);
    for (let at = 1; at < width; at++) plane[at] = plane[at - 1] + readSigned(streams, model);
    for (let start = stride; start < height * stride; start += stride) {
        plane[start] = plane[start - stride] + readSigned(streams, model);
        for (let at = start + 1; at < start + width; at++) {
            plane[at] = readSigned(streams, model) + Math.trunc((plane[at - 1] + plane[at - stride]) / 2);
        }
    }
}

/**
 * Decodes a detail band, in which runs of coefficients and runs of zeros alternate. A coefficient's model depends on
 * the size of its neighbours.
 */
class DetailBandDecoder {
    private readonly streams: Streams;
    private readonly plane: Int16Array;
    private readonly band: Band;
    private readonly quantiser: number;
    private readonly models: ArithModel[];
    private cursor: number;
    /**
     * The position of the neighbour above and to the right. The first row has none, so there it is the one before the
     * cursor.
     */
    private contextCursor: number;
    private left: number;
    private above: number;
    private aboveLeft: number;
    private restOfRow: number;
    private restOfRows: number;

    constructor(streams: Streams, plane: Int16Array, band: Band, quantiser: number) {
        this.streams = streams;
        this.plane = plane;
        this.band = band;
        this.quantiser = quantiser;
        const largest = streams.raw.get(16);
        this.models = Array.from({ length: bitlen(largest * quantiser) + 1 }, () => createModel(largest + 1));
        plane[band.offset] = withSign(streams.raw, streams.coded.getValue(largest + 1)) * quantiser;
        this.left = this.above = this.aboveLeft = plane[band.offset];
        this.cursor = band.offset + 1;
        this.contextCursor = band.offset;
        this.restOfRow = band.width - 1;
        this.restOfRows = band.height;
    }

    decode(): void {
        const literalRuns = createModel(1 << LITERAL_RUN_BITS);
        const zeroRuns = createModel(1 << ZERO_RUN_BITS);
        if (this.restOfRow === 0) this.finishRow();
        let emptyRuns = 0;
        while (this.restOfRows > 0) {
            let literals = readRunSymbol(this.streams, literalRuns, LITERAL_RUN_BITS);
            if (literals >= FIRST_LONG_LITERAL_RUN) literals = LONG_LITERAL_RUNS[literals - FIRST_LONG_LITERAL_RUN];
            let zeros = readRunSymbol(this.streams, zeroRuns, ZERO_RUN_BITS);
            if (zeros >= FIRST_LONG_ZERO_RUN) zeros = LONG_ZERO_RUNS[zeros - FIRST_LONG_ZERO_RUN];
            else if (zeros > 0) zeros += 2;

            emptyRuns = literals === 0 && zeros === 0 ? emptyRuns + 1 : 0;
            if (emptyRuns > MAX_EMPTY_RUNS) this.failStuck(emptyRuns);
            for (; literals > 0 && this.restOfRows > 0; literals--) this.decodeLiteral();
            this.skipZeros(zeros);
        }
    }

    private failStuck(emptyRuns: number): never {
        const name = this.band.width === 1 ? 'decodeHigh1AfterFirst' : 'decodeHigh1';
        const place = `h=${this.restOfRows} w=${this.restOfRow}`;
        throw new Error(
            `${name}: stuck at ${place} after ${emptyRuns} consecutive arith reads with litLen=0/zeroLen=0`,
        );
    }

    private decodeLiteral(): void {
        const { plane, left, above, aboveLeft, models } = this;
        const isLast = this.restOfRow === 1;
        const aboveRight = isLast ? left : plane[this.contextCursor++];
        const context = bitlen((Math.abs(left) + Math.abs(aboveLeft) + Math.abs(above) + Math.abs(aboveRight)) >> 2);
        if (context >= models.length) throw new Error(`igc context ${context} outside ${models.length} models`);
        plane[this.cursor] = readSigned(this.streams, models[context]) * this.quantiser;
        this.aboveLeft = above;
        this.above = aboveRight;
        this.left = plane[this.cursor++];
        this.restOfRow--;
        if (isLast) this.finishRow();
    }

    /** Skips zeros; the plane is filled with them from the start. */
    private skipZeros(count: number): void {
        let rest = count;
        while (this.restOfRows > 0 && rest >= this.restOfRow) {
            rest -= this.restOfRow;
            this.cursor += this.restOfRow;
            this.finishRow();
        }
        if (rest === 0 || this.restOfRows === 0) return;
        this.restOfRow -= rest;
        this.cursor += rest;
        this.contextCursor += rest;
        this.left = 0;
        this.above = this.plane[this.contextCursor - 1];
        this.aboveLeft = this.plane[this.contextCursor - 2];
    }

    private finishRow(): void {
        if (--this.restOfRows === 0) return;
        const { width, stride } = this.band;
        this.cursor += stride - width;
        this.left = this.above = this.aboveLeft = this.plane[this.cursor - stride];
        this.contextCursor = this.cursor - stride + 1;
        this.restOfRow = width;
    }
}

function decodeDetailBand(streams: Streams, plane: Int16Array, band: Band): void {
    const quantiser = streams.raw.get(16);
    if (streams.raw.get1()) fillBand(plane, band, readInt16(streams.raw) * quantiser);
    else new DetailBandDecoder(streams, plane, band, quantiser).decode();
}

function decodeMask(coded: ArithDecoder, rows: number): Uint8Array {
    const plainRows = coded.getValue(rows + 1);
    const mask = new Uint8Array(rows);
    for (let row = 0; row < rows; row++) {
        mask[row] = Number(coded.getCountBelow(rows) >= plainRows);
        if (mask[row]) coded.remove(plainRows, rows - plainRows, rows);
        else coded.remove(0, plainRows, rows);
    }
    return mask;
}

/** Reads the lengths of a plane's two streams. If the data ends early, the missing bytes count as zeros. */
function readStreamLengths(data: Uint8Array, offset: number) {
    const header = new Uint8Array(PLANE_HEADER_BYTES);
    header.set(data.subarray(offset, offset + PLANE_HEADER_BYTES));
    return { codedBytes: readU32InRange(header, 0, false), rawBytes: readU32InRange(header, 4, false) };
}

/** Decodes the wavelet coefficients of one plane of an image, from the coarsest band to the finest. */
export function decodePlane(
    data: Uint8Array,
    offset: number,
    width: number,
    height: number,
    hasMask: boolean,
): DecodedPlane {
    const { codedBytes, rawBytes } = readStreamLengths(data, offset);
    const start = offset + PLANE_HEADER_BYTES;
    const streams = { coded: new ArithDecoder(data, start), raw: new Gr2LzBitReader(data, start + codedBytes) };
    const coefficients = new Int16Array(width * height);
    for (let level = LEVELS; level > 0; level--) {
        const low: Band = { offset: 0, width: width >> level, height: height >> level, stride: width << level };
        if (level === LEVELS) decodeLowestBand(streams, coefficients, low);
        // Horizontal, vertical and diagonal detail.
        for (const bandOffset of [low.width, low.stride / 2, low.width + low.stride / 2]) {
            decodeDetailBand(streams, coefficients, { ...low, offset: bandOffset });
        }
    }
    const mask = hasMask ? decodeMask(streams.coded, height) : null;
    return { coefficients, mask, nextOffset: start + codedBytes + rawBytes };
}
