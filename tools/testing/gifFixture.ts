const u16 = (value: number) => [value & 255, value >> 8];

interface GifFrame {
    readonly size?: readonly [width: number, height: number];
    readonly codeSize?: number;
    /** Codes of three bits: 0 to 3 are colours, 4 clears the table, 5 ends the frame. */
    readonly codes?: readonly number[];
}

/** For tests: creates a GIF of four colours. A frame without any details is one green pixel. */
export function gifFixture(width: number, height: number, frames: readonly GifFrame[]): Uint8Array<ArrayBuffer> {
    return Uint8Array.from([
        ...new TextEncoder().encode('GIF89a'),
        ...[...u16(width), ...u16(height), 0x81, 0, 0],
        ...[255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0],
        ...frames.flatMap(({ size = [1, 1], codeSize = 2, codes = [4, 1, 5] }) => [
            ...[0x21, 0xf9, 4, 4, 5, 0, 0, 0],
            ...[0x2c, 0, 0, 0, 0, ...size.flatMap(u16), 0],
            ...[codeSize, 2, ...u16(codes.reduce((word, code, i) => word | (code << (3 * i)), 0)), 0],
        ]),
        0x3b,
    ]);
}
