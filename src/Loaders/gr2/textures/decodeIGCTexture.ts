/*
 * Turns a stored image into RGBA bytes. Small images are only copied. Larger ones must pass the
 * size checks, then each plane is decoded to wavelet coefficients, rebuilt in place from the
 * coarsest level to the finest, and finally joined with the others into pixels. The planes lie one
 * behind the other, and the start of each is known only after the one before it has been read.
 */
import { decodePlane, LEVELS } from './decodePlane';
import { runInversePass } from './runInversePass';

export const MAX_PIXELS = 16_777_216;
/**
 * Keeps a few bytes of data from claiming a huge image: one byte allows 4096 pixels at most.
 */
const MAX_PIXELS_PER_BYTE = 4096;
/** Images with at most this many pixels are stored without compression. */
const MAX_PLAIN_PIXELS = 256;
/**
 * Equals 2 to the power of LEVELS, so width and height can be halved at every level and stay
 * whole; 16 ends at 1.
 */
const SIZE_STEP = 16;
const FIRST_PLANE_OFFSET = 4;

interface IGCImage {
    readonly Width: number;
    readonly Height: number;
    /** 1 when the image has an alpha plane. */
    readonly Alpha: number;
    readonly ImageData: Uint8Array;
}

const isCodedSize = (size: number) => size >= SIZE_STEP && size % SIZE_STEP === 0;

function decodePlanes({ Width: width, Height: height, Alpha, ImageData: data }: IGCImage): Int16Array[] {
    // Shared by all planes. Each pass fills the rows it needs before it reads them back as
    // columns, so old values do no harm.
    const scratch = new Int16Array(width * height);
    let offset = FIRST_PLANE_OFFSET;
    return Array.from({ length: Alpha ? 4 : 3 }, (_, index) => {
        const { coefficients, mask, nextOffset } = decodePlane(data, offset, width, height, index === 0);
        // For a 32 × 32 image the passes cover 4 × 4, 8 × 8, 16 × 16 and 32 × 32 values, with
        // strides of 256, 128, 64 and 32. The mask has one flag per full-size row, so it fits only
        // the last pass.
        for (let shift = LEVELS - 1; shift >= 0; shift--) {
            runInversePass(coefficients, scratch, width << shift, width >> shift, height >> shift, shift ? null : mask);
        }
        offset = nextOffset;
        return coefficients;
    });
}

function toRgba(planes: readonly Int16Array[]): Uint8Array {
    const [brightness, redDifference, blueDifference] = planes;
    const alpha = planes.at(3);
    // The clamped array clips sums outside 0 to 255, where a plain byte array would wrap them.
    const pixels = new Uint8ClampedArray(brightness.length * 4);
    for (let i = 0; i < brightness.length; i++) {
        const green = brightness[i] - Math.trunc((redDifference[i] + blueDifference[i]) / 4);
        pixels[4 * i] = redDifference[i] + green;
        pixels[4 * i + 1] = green;
        pixels[4 * i + 2] = blueDifference[i] + green;
        pixels[4 * i + 3] = alpha ? alpha[i] : 0xff;
    }
    return new Uint8Array(pixels.buffer);
}

/** Decodes a wavelet-coded image into RGBA bytes. */
export function decodeIGCTexture(image: IGCImage): Uint8Array {
    const { Width: width, Height: height, ImageData: data } = image;
    const area = width * height;
    const size = `(W=${width}, H=${height})`;
    // The sides are checked as well as the area, since -4 × 4 has an area of -16 and would pass. A
    // side of 0 is accepted and gives an empty result.
    if (area <= MAX_PLAIN_PIXELS && [width, height].every((side) => Number.isInteger(side) && side >= 0)) {
        if (data.length >= area * 4) return data.slice(0, area * 4);
        throw new Error(
            `decodeIGCTexture: small-image fallback expects ${area * 4} RGBA bytes, got ${data.length} ${size}`,
        );
    }
    if (!isCodedSize(width) || !isCodedSize(height)) {
        throw new Error(`decodeIGCTexture: unsupported image size ${size}`);
    }
    // Checked before any plane is allocated.
    if (area > MAX_PIXELS || area > MAX_PIXELS_PER_BYTE * data.length) {
        const caps = `${MAX_PIXELS} px / ${MAX_PIXELS_PER_BYTE}× of ${data.length} B`;
        throw new Error(`decodeIGCTexture: ${width}×${height} (${area} px) exceeds cap (${caps})`);
    }
    return toRgba(decodePlanes(image));
}
