/** A picture. Its pixels go row by row from the top, each as red, green, blue and opacity, not premultiplied. */
export interface SpriteImage {
    readonly width: number;
    readonly height: number;
    readonly rgba: Uint8Array;
}

const PALETTE_BYTES = 1024;
const SMALLEST_FILE_BYTES = 1036;
const MAX_PIXELS = 1_048_576;
/** Versions of the file format; 11 means 1.1. The oldest has a shorter header, the newest is run-length encoded. */
const OLDEST = 11;
const NEWEST = 21;

function expandRuns(runs: Uint8Array, pixelCount: number): Uint8Array {
    const indices = new Uint8Array(pixelCount);
    let filled = 0;
    for (let at = 0; at < runs.length; at++) {
        if (filled >= pixelCount) throw new Error('Sprite run overflow');
        indices[filled++] = runs[at];
        if (runs[at] !== 0) continue;
        if (++at === runs.length) throw new Error('Truncated transparent run');
        filled += runs[at] === 0 ? 1 : runs[at] - 1;
        if (filled > pixelCount) throw new Error('Sprite transparent run overflow');
    }
    if (filled < pixelCount) throw new Error('Incomplete sprite pixels');
    return indices;
}

/** Reads the first picture of a sprite file. Its pixels are numbers of palette colours. */
export function readSprite(bytes: Uint8Array): SpriteImage {
    if (bytes.length < SMALLEST_FILE_BYTES || bytes[0] !== 0x53 || bytes[1] !== 0x50) {
        throw new Error('Invalid sprite header');
    }
    const u16 = (at: number) => bytes[at] | (bytes[at + 1] << 8);
    const version = bytes[3] * 10 + bytes[2];
    if (u16(4) === 0 || version < OLDEST || version > NEWEST) throw new Error('Unsupported sprite format');
    const frameAt = version === OLDEST ? 6 : 8;
    const width = u16(frameAt);
    const height = u16(frameAt + 2);
    const pixelCount = width * height;
    if (pixelCount === 0 || pixelCount > MAX_PIXELS) throw new Error('Invalid sprite dimensions');

    const paletteAt = bytes.length - PALETTE_BYTES;
    const take = (at: number, length: number, failure: string) => {
        if (at + length > paletteAt) throw new Error(failure);
        return bytes.subarray(at, at + length);
    };
    const indices =
        version === NEWEST
            ? expandRuns(take(frameAt + 6, u16(frameAt + 4), 'Truncated sprite'), pixelCount)
            : take(frameAt + 4, pixelCount, 'Truncated sprite pixels');

    const rgba = new Uint8Array(pixelCount * 4);
    indices.forEach((index, pixel) => {
        const entryAt = paletteAt + index * 4;
        rgba.set(bytes.subarray(entryAt, entryAt + 3), pixel * 4);
        rgba[pixel * 4 + 3] = index === 0 ? 0 : 255;
    });
    return { width, height, rgba };
}

export async function loadSprite(address: string): Promise<SpriteImage> {
    const response = await fetch(address);
    if (!response.ok) throw new Error(`Sprite could not load: ${address}`);
    return readSprite(new Uint8Array(await response.arrayBuffer()));
}
