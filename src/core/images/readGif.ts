import { decompressFrames, type Frame, type ParsedFrame, type ParsedGif, parseGIF } from 'gifuct-js';
import { errorText } from '../errorText';

// Emblems come from other players, and the decoder doesn't check a file's claims. So these are the limits.
const MAX_SIDE = 1024;
const MAX_FRAMES = 512;
/** The number of pixels in all frames together, where each counts as large as the picture. */
const MAX_PIXELS = 2 ** 21;
const MAX_CODE_BITS = 12;

interface Gif {
    readonly width: number;
    readonly height: number;
    readonly frames: ParsedFrame[];
}

const isSide = (side: number, limit: number) => side > 0 && side <= limit;

/** Refuses a frame whose first code is no colour: the decoder would never finish. */
function checkCodes({ minCodeSize, blocks }: Frame['image']['data']): void {
    if (!isSide(minCodeSize, MAX_CODE_BITS - 1)) throw new Error(`Codes of ${minCodeSize} bits`);
    const clear = 1 << minCodeSize;
    let bits = minCodeSize + 1;
    let entries = 0;
    for (let at = 0; at < blocks.length * 8; ) {
        const byte = at >> 3;
        const word = blocks[byte] | (blocks[byte + 1] << 8) | (blocks[byte + 2] << 16);
        const code = (word >> (at & 7)) & ((1 << bits) - 1);
        at += bits;
        if (code === clear + 1) return;
        if (code === clear) {
            bits = minCodeSize + 1;
            entries = 0;
        } else if (entries === 0) {
            if (code > clear) throw new Error(`Code ${code} is in no table`);
            entries = clear + 2;
        } else if (++entries % (1 << bits) === 0 && bits < MAX_CODE_BITS) {
            bits++;
        }
    }
}

function checkClaims({ lsd: { width, height }, frames }: ParsedGif): void {
    if (!isSide(width, MAX_SIDE) || !isSide(height, MAX_SIDE)) throw new Error(`A picture of ${width} x ${height}`);
    const images = frames.flatMap((frame) => ('image' in frame ? frame.image : []));
    if (images.length === 0) throw new Error('No frames');
    if (images.length > MAX_FRAMES || images.length * width * height > MAX_PIXELS) {
        throw new Error(`${images.length} frames of ${width} x ${height} are too many`);
    }
    for (const { descriptor, data } of images) {
        if (!isSide(descriptor.width, width) || !isSide(descriptor.height, height)) {
            throw new Error(`A frame of ${descriptor.width} x ${descriptor.height} in ${width} x ${height}`);
        }
        checkCodes(data);
    }
}

/** Decodes the frames of a GIF; there is at least one. */
export function readGif(bytes: Uint8Array | ArrayBuffer): Gif {
    try {
        // The parser reads a whole buffer, so bytes from the middle of a larger one are copied first.
        const gif = parseGIF(bytes instanceof Uint8Array ? new Uint8Array(bytes).buffer : bytes);
        checkClaims(gif);
        return { width: gif.lsd.width, height: gif.lsd.height, frames: decompressFrames(gif, true) };
    } catch (error) {
        throw new Error(`GIF - ${errorText(error)}`, { cause: error });
    }
}
