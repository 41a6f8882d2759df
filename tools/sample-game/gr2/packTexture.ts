import type { Picture } from '../Picture';
import { ByteWriter } from '../writers/ByteWriter';
import { listBands, packPlane } from './packPlane';

/** The weights of the two filters, from the centre outward. */
const LOW_TAPS = [0.852699, 0.377403, -0.110624, -0.023849, 0.037828];
const HIGH_TAPS = [-0.788486, 0.418092, 0.040689, -0.064539];
const SHORTEST_FILTERED = 16;
/** A picture with at most this many pixels is stored without compression. */
const MAX_PLAIN_PIXELS = 256;

/** Leaves the low band at the even places and the high band at the odd ones. */
function analyse(line: readonly number[]): number[] {
    const last = line.length - 1;
    if (line.length < SHORTEST_FILTERED)
        return line.map((value, i) => (i % 2 === 0 ? (value + line[i + 1]) / 2 : line[i - 1] - value));
    const mirrored = (i: number) => line[last - Math.abs(last - Math.abs(i))];
    return line.map((value, i) =>
        (i % 2 === 0 ? LOW_TAPS : HIGH_TAPS).reduce(
            (sum, tap, away) => sum + tap * (away === 0 ? value : mirrored(i - away) + mirrored(i + away)),
            0,
        ),
    );
}

/**
 * Transforms the plane in place. Vertically the bands stay interleaved; horizontally they move into the two halves of a
 * row.
 */
function buildPyramid(plane: Float64Array, width: number, height: number): void {
    for (const step of [1, 2, 4, 8]) {
        const [columns, rows, stride] = [width / step, height / step, width * step];
        for (let x = 0; x < columns; x++) {
            const column = analyse(Array.from({ length: rows }, (_, y) => plane[y * stride + x]));
            for (const [y, value] of column.entries()) plane[y * stride + x] = value;
        }
        for (let y = 0; y < rows; y++) {
            const row = analyse([...plane.subarray(y * stride, y * stride + columns)]);
            for (const [x, value] of row.entries()) plane[y * stride + (x >> 1) + ((x % 2) * columns) / 2] = value;
        }
    }
}

/** Splits a picture into the channels of the wavelet code: brightness, red less green, blue less green, and alpha. */
function splitColours({ width, height, data }: Picture): Float64Array[] {
    const planes = Array.from({ length: 4 }, () => new Float64Array(width * height));
    for (let i = 0; i < width * height; i++) {
        const [red, green, blue, alpha] = data.subarray(i * 4, i * 4 + 4);
        planes[0][i] = green + Math.trunc((red + blue - 2 * green) / 4);
        planes[1][i] = red - green;
        planes[2][i] = blue - green;
        planes[3][i] = alpha;
    }
    return planes;
}

/** A picture in the wavelet code. With a larger quantiser it becomes smaller and less exact. */
export function packTexture(picture: Picture, hasAlpha: boolean, quantiser = 1): Uint8Array {
    const { width, height } = picture;
    if (width * height <= MAX_PLAIN_PIXELS) return picture.data;
    const w = new ByteWriter().u32(0);
    const [lowest] = listBands(width, height);
    const planes = splitColours(picture).slice(0, hasAlpha ? 4 : 3);
    for (const plane of planes) {
        buildPyramid(plane, width, height);
        const coefficients = Int16Array.from(plane, (value) => Math.round(value / quantiser) * quantiser);
        for (const place of lowest.places) coefficients[place] = Math.round(plane[place]);
        const hasDetail = (y: number) => coefficients.subarray((y + 0.5) * width, (y + 1) * width).some(Boolean);
        const mask = plane === planes[0] ? Array.from({ length: height }, (_, y) => Number(hasDetail(y))) : undefined;
        w.bytes(packPlane({ width, height, coefficients, quantiser, mask }));
    }
    return w.finish();
}
