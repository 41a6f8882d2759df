const SIDE_PX = 24;
const BITMAP_BYTES = { min: 26, max: 1783 };
const GIF_BYTES = { min: 10, max: 50_000 };

export const MAX_EMBLEM_BYTES = GIF_BYTES.max;

const startsWith = (bytes: Uint8Array, tag: string) => String.fromCharCode(...bytes.subarray(0, tag.length)) === tag;

export const isGif = (bytes: Uint8Array): boolean => startsWith(bytes, 'GIF');

/** Whether a file is a bitmap or a GIF of 24 x 24 pixels, and not too large for the servers. */
export function isValidEmblemFile(bytes: Uint8Array): boolean {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
    const fits = ({ min, max }: typeof GIF_BYTES) => bytes.length >= min && bytes.length <= max;
    if (startsWith(bytes, 'BM')) {
        // A bitmap that is stored from the top down has a negative height.
        return (
            fits(BITMAP_BYTES) && view.getInt32(18, true) === SIDE_PX && Math.abs(view.getInt32(22, true)) === SIDE_PX
        );
    }
    return (
        isGif(bytes) && fits(GIF_BYTES) && view.getUint16(6, true) === SIDE_PX && view.getUint16(8, true) === SIDE_PX
    );
}
