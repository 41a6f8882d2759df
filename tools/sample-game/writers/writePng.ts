import { zlibSync } from 'fflate';
import type { Picture } from '../Picture';

const SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a];
/**
 * The last fields of the PNG header: 8 bits for each channel, colours with alpha, and the only values for compression,
 * filter and row order.
 */
const FORMAT = [8, 6, 0, 0, 0];

const bigEndian = (value: number) => [24, 16, 8, 0].map((shift) => (value >>> shift) & 0xff);

function crc32(bytes: readonly number[]): number {
    let crc = -1;
    for (const byte of bytes) {
        crc ^= byte;
        for (let bit = 0; bit < 8; bit++) crc = (crc >>> 1) ^ (crc & 1 ? 0xedb88320 : 0);
    }
    return ~crc;
}

function chunk(tag: string, content: readonly number[]): number[] {
    const tagged = [...new TextEncoder().encode(tag), ...content];
    return [...bigEndian(content.length), ...tagged, ...bigEndian(crc32(tagged))];
}

export function writePng({ width, height, data }: Picture): Uint8Array {
    const rowBytes = width * 4;
    // Each row begins with a byte for its filter; 0 is none.
    const rows = new Uint8Array((rowBytes + 1) * height);
    for (let y = 0; y < height; y++) rows.set(data.subarray(y * rowBytes, (y + 1) * rowBytes), y * (rowBytes + 1) + 1);
    return Uint8Array.from([
        ...SIGNATURE,
        ...chunk('IHDR', [...bigEndian(width), ...bigEndian(height), ...FORMAT]),
        ...chunk('IDAT', [...zlibSync(rows)]),
        ...chunk('IEND', []),
    ]);
}
