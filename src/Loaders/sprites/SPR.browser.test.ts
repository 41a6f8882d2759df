/*
 * Checks the canvas pixels drawn for a palette frame and a true-colour frame, and the placeholder
 * for an index past the last frame.
 */
import { expect, test } from 'vitest';
import { SPR } from './SPR';

test('draws frames into canvases, and an X for a missing one', () => {
    const palette = new Uint8Array(1024).fill(255);
    palette.set([255, 0, 255], 7 * 4);
    const indexed = [1, 0, 2, 0, 7, 0];
    const trueColour = [1, 0, 2, 0, 255, 3, 2, 1, 255, 6, 5, 4];
    const sprite = new SPR(Uint8Array.of(0x53, 0x50, 0, 2, 1, 0, 1, 0, ...indexed, ...trueColour, ...palette));
    const pixels = (index: number) => {
        const canvas = sprite.getCanvasFromFrame(index);
        return [...canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data];
    };

    // Index 0 is transparent although its palette entry is opaque white.
    expect(pixels(0)).toEqual([255, 0, 255, 255, 0, 0, 0, 0]);
    // The file stores alpha, blue, green, red, with the bottom row first.
    expect(pixels(1)).toEqual([4, 5, 6, 255, 1, 2, 3, 255]);
    const missing = pixels(2);
    expect(missing).toHaveLength(30 * 30 * 4);
    expect(missing.slice((15 * 30 + 15) * 4).slice(0, 3)).toEqual([255, 0, 0]);
});
