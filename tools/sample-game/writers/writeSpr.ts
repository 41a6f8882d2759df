import type { IndexedPicture, Picture } from '../Picture';
import { ByteWriter } from './ByteWriter';

interface SpriteFile {
    /** The file's version: 1.0, 1.1, 2.0 or 2.1. */
    readonly version?: number;
    readonly indexed: readonly IndexedPicture[];
    readonly trueColour?: readonly Picture[];
    /** 256 entries of red, green, blue and an unused byte. */
    readonly palette: Uint8Array;
}

/** Packs transparent pixels: a zero is followed by their number. Any other byte is one pixel. */
function packTransparentRuns(pixels: Uint8Array): number[] {
    const packed: number[] = [];
    for (let i = 0; i < pixels.length; i++) {
        packed.push(pixels[i]);
        if (pixels[i] !== 0) continue;
        let run = 1;
        while (run < 255 && pixels[i + run] === 0) run++;
        packed.push(run);
        i += run - 1;
    }
    return packed;
}

/** True-colour frames are stored upside down, each pixel as alpha, blue, green, red. */
function writeTrueColour(w: ByteWriter, { width, height, data }: Picture): void {
    w.i16(width).i16(height);
    for (let y = height - 1; y >= 0; y--)
        for (let x = 0; x < width; x++) {
            const at = (y * width + x) * 4;
            w.u8(data[at + 3])
                .u8(data[at + 2])
                .u8(data[at + 1])
                .u8(data[at]);
        }
}

export function writeSpr({ version = 2.1, indexed, trueColour = [], palette }: SpriteFile): Uint8Array<ArrayBuffer> {
    const w = new ByteWriter().text('SP').version(version, true).u16(indexed.length);
    if (version > 1.1) w.u16(trueColour.length);
    for (const { width, height, data } of indexed) {
        w.u16(width).u16(height);
        if (version < 2.1) {
            w.bytes(data);
        } else {
            const packed = packTransparentRuns(data);
            w.u16(packed.length).bytes(packed);
        }
    }
    for (const picture of trueColour) writeTrueColour(w, picture);
    if (version > 1.0) w.bytes(palette);
    return w.finish();
}
