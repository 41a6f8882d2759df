/*
 * Builds small altitude files in memory and checks how GAT reads them: grid size, scaled heights,
 * flags for the terrain types, input inside a larger buffer, and errors for a wrong header or
 * missing cells.
 */
import { expect, test } from 'vitest';
import { GAT } from './GAT';

const { NONE, WALKABLE, WATER, SNIPABLE } = GAT.TYPE;
const HIGH_BIT = 2 ** 31;

/**
 * The cells come from the list of types and not from width × height, so a file can be made too
 * short on purpose.
 */
function altitudeFile(width: number, height: number, types: number[]): Uint8Array<ArrayBuffer> {
    const file = new DataView(new ArrayBuffer(14 + types.length * 20));
    // Written with the high byte first, unlike the numbers after it, so that the bytes read DPAT.
    file.setUint32(0, 0x44504154);
    file.setUint32(6, width, true);
    file.setUint32(10, height, true);
    types.forEach((type, cell) => {
        [-25, 0, 5, 10].forEach((value, corner) => {
            file.setFloat32(14 + cell * 20 + corner * 4, value, true);
        });
        file.setUint32(30 + cell * 20, type, true);
    });
    return new Uint8Array(file.buffer);
}

test('gives heights in world units and the flags of every terrain type', () => {
    // The high bit matters: type 5 can't be walked on, but HIGH_BIT + 5 can. Type 7 is not in the
    // table, and the last two have bits set that no known type uses, so all three get 0.
    const types = [0, 1, 3, 5, 7, HIGH_BIT + 3, HIGH_BIT + 4, HIGH_BIT + 5, 16, 2 ** 32 - 1];
    const flags = [
        WALKABLE | SNIPABLE,
        NONE,
        WALKABLE | SNIPABLE | WATER,
        SNIPABLE,
        0,
        WALKABLE | SNIPABLE | WATER,
        NONE,
        WALKABLE | SNIPABLE,
        0,
        0,
    ];
    const { cells, width, height } = new GAT(altitudeFile(5, 2, types)).compile();
    expect([width, height]).toEqual([5, 2]);
    expect([...cells]).toEqual(flags.flatMap((flag) => [-5, 0, 1, 2, flag]));
});

test('reads a file that lies inside a larger buffer', () => {
    const file = altitudeFile(1, 1, [1]);
    const buffer = new Uint8Array(file.length + 8);
    // The cells now start at byte 17, where a Float32Array can't begin, so load has to work on a
    // copy.
    buffer.set(file, 3);
    expect(new GAT(buffer.subarray(3, 3 + file.length))).toEqual(new GAT(file));
});

test('refuses other files and files cut short', () => {
    expect(() => new GAT(new TextEncoder().encode('DPSW\x01\x02'))).toThrow(
        'GAT::load() - Invalid header "DPSW", must be "DPAT"',
    );
    // The header promises four cells, 80 bytes, but only 60 follow.
    expect(() => new GAT(altitudeFile(2, 2, [0, 0, 0]))).toThrow(RangeError);
});
