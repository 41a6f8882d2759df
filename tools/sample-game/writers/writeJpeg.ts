/*
 * Encodes a picture as JPEG bytes at one fixed quality.
 */
import jpeg from 'jpeg-js';
import type { Picture } from '../Picture';

const QUALITY = 80;

export function writeJpeg(picture: Picture): Uint8Array<ArrayBuffer> {
    return new Uint8Array(jpeg.encode(picture, QUALITY).data);
}
