/*
 * Checks that `readGif` decodes a small GIF of many frames, and refuses those whose claims exceed
 * its limits or whose codes would keep the decoder busy for ever. The files are built by
 * `gifFixture`.
 */
import { expect, test } from 'vitest';
import { gifFixture } from '../../../tools/testing/gifFixture';
import { readGif } from './readGif';

test('reads an emblem of many frames', () => {
    const { frames } = readGif(gifFixture(24, 24, Array(200).fill({})));
    // 200 x 24 x 24 = 115,200 pixels lie below the limit of 2 ** 21. The last patch is one opaque
    // green pixel.
    expect([frames.length, ...frames[199].patch]).toEqual([200, 0, 255, 0, 255]);
});

test.each([
    { name: 'a side of 0', gif: gifFixture(24, 0, [{}]), error: 'A picture of 24 x 0' },
    { name: 'a very long strip', gif: gifFixture(65535, 1, [{}]), error: 'A picture of 65535 x 1' },
    { name: 'a frame beyond the picture', gif: gifFixture(1, 1, [{ size: [5000, 5000] }]), error: 'A frame of 5000' },
    { name: 'many large frames', gif: gifFixture(1000, 1000, Array(30).fill({})), error: '30 frames of 1000' },
    { name: 'a huge table of codes', gif: gifFixture(1, 1, [{ codeSize: 30 }]), error: 'Codes of 30 bits' },
    {
        name: 'a code that stands for itself',
        gif: gifFixture(4, 1, [{ size: [4, 1], codes: [4, 6, 0, 6] }]),
        error: 'Code 6 is in no table',
    },
])('refuses $name', ({ gif, error }) => expect(() => readGif(gif)).toThrow(`GIF - ${error}`));
