import type { Picture } from '../Picture';
import { ByteWriter } from './ByteWriter';

const RUN_LENGTH_COLOUR = 10;
const TOP_LEFT = 0x20;
const LONGEST_PACKET = 128;

/**
 * Writes a row of pixels. A run of equal pixels is one packet, whose first byte has bit 7 set; different pixels follow
 * each other in another kind of packet. No packet continues in the next row.
 */
function writeRow(w: ByteWriter, row: Uint32Array, bytes: Uint8Array): void {
    const equalFrom = (x: number) => {
        let end = x + 1;
        while (end < row.length && end - x < LONGEST_PACKET && row[end] === row[x]) end++;
        return end;
    };
    for (let x = 0; x < row.length; ) {
        let end = equalFrom(x);
        if (end - x > 1) {
            w.u8(0x80 | (end - x - 1)).bytes(bytes.subarray(x * 4, x * 4 + 4));
        } else {
            while (end < row.length && end - x < LONGEST_PACKET && equalFrom(end) === end + 1) end++;
            w.u8(end - x - 1).bytes(bytes.subarray(x * 4, end * 4));
        }
        x = end;
    }
}

/** A 32-bit picture with alpha, run-length encoded. */
export function writeTga({ width, height, data }: Picture): Uint8Array<ArrayBuffer> {
    const w = new ByteWriter().u8(0).u8(0).u8(RUN_LENGTH_COLOUR).zeros(5).zeros(4);
    w.u16(width)
        .u16(height)
        .u8(32)
        .u8(TOP_LEFT | 8);
    const bytes = new Uint8Array(width * 4);
    const row = new Uint32Array(bytes.buffer);
    for (let y = 0; y < height; y++) {
        for (let x = 0; x < width; x++) {
            const [red, green, blue, alpha] = data.subarray((y * width + x) * 4);
            bytes.set([blue, green, red, alpha], x * 4);
        }
        writeRow(w, row, bytes);
    }
    return w.finish();
}
