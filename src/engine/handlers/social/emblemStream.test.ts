import { zlibSync } from 'fflate';
import { expect, test } from 'vitest';
import { packEmblem, unpackEmblem } from './emblemStream';

const picture = Uint8Array.from({ length: 1654 }, (_, index) => index * 7);

test('a picture travels as one stored block', () => {
    const stream = packEmblem(picture);
    expect([stream.length, ...stream.subarray(0, 7)]).toEqual([1665, 0x78, 1, 1, 0x76, 0x06, 0x89, 0xf9]);
    expect(unpackEmblem(stream)).toEqual(picture);
});

test('a huge picture is cut, and a damaged stream refused', () => {
    expect(unpackEmblem(zlibSync(new Uint8Array(1_000_000)))).toHaveLength(2048);
    for (const stream of [new Uint8Array(), picture, packEmblem(picture).subarray(0, 900)]) {
        expect(() => unpackEmblem(stream)).toThrow();
    }
});
