// Servers without the web service send and receive emblems as zlib streams.

import { Unzlib, zlibSync } from 'fflate';

const MAX_PICTURE_BYTES = 2048;
/**
 * The size of the pieces that are unpacked. It is small, so that unpacking can stop early if a stream turns out to be
 * huge.
 */
const PIECE_BYTES = 256;

/** Packs an emblem as a zlib stream, but without compressing it. */
export const packEmblem = (picture: Uint8Array): Uint8Array<ArrayBuffer> =>
    new Uint8Array(zlibSync(picture, { level: 0 }));

/** Unpacks an emblem and cuts it at the size that servers store. Throws if the stream is damaged. */
export function unpackEmblem(stream: Uint8Array): Uint8Array<ArrayBuffer> {
    const picture = new Uint8Array(MAX_PICTURE_BYTES);
    let length = 0;
    const inflater = new Unzlib((inflated) => {
        const kept = inflated.subarray(0, picture.length - length);
        picture.set(kept, length);
        length += kept.length;
    });
    for (let start = 0; start < stream.length && length < picture.length; start += PIECE_BYTES) {
        inflater.push(stream.subarray(start, start + PIECE_BYTES), start + PIECE_BYTES >= stream.length);
    }
    if (length === 0) throw new Error('The stream holds no picture');
    return picture.subarray(0, length);
}
