/*
 * Loads small images made in the tests and compares single pixels of the resulting canvases.
 * Addresses, TGA bytes and missing sources go through `load`, which turns the callback into a
 * promise. Animated GIFs are built byte by byte in `gif` and handed to `processGifToSpriteSheet`,
 * which calls back before it returns, so those tests need no waiting.
 */
import { expect, test, vi } from 'vitest';
import { ImageLoader, type ImageSource } from './ImageLoader';

const load = (source: ImageSource) =>
    new Promise<HTMLCanvasElement | undefined>((resolve) => {
        // The loader passes the canvas as `this`, which an arrow function would not receive.
        ImageLoader.load(source, function (isLoaded) {
            resolve(isLoaded ? this : undefined);
        });
    });

const pixelAt = (canvas: HTMLCanvasElement, x: number, y: number) => [
    ...(canvas.getContext('2d')?.getImageData(x, y, 1, 1).data ?? []),
];

async function createPng(): Promise<string> {
    const canvas = new OffscreenCanvas(2, 1);
    const context = canvas.getContext('2d')!;
    context.fillStyle = '#ff00ff';
    context.fillRect(0, 0, 1, 1);
    context.fillStyle = '#804000';
    context.fillRect(1, 0, 1, 1);
    return URL.createObjectURL(await canvas.convertToBlob());
}

test('magenta becomes transparent, and a cached address can be loaded again', async () => {
    const address = await createPng();
    for (const canvas of [await load(address), await load(address)]) {
        expect([pixelAt(canvas!, 0, 0), pixelAt(canvas!, 1, 0)]).toEqual([
            [0, 0, 0, 0],
            [128, 64, 0, 255],
        ]);
    }
    URL.revokeObjectURL(address);
});

test('every image that cannot be read calls back', async () => {
    const error = vi.spyOn(console, 'error').mockReturnValue();
    // A missing source fails without an error message, 17 bytes are one too few for a TGA header,
    // and the last address holds no valid PNG.
    const sources = [undefined, new Uint8Array(17), 'data:image/png;base64,AAAA'];
    expect(await Promise.all(sources.map(load))).toEqual([undefined, undefined, undefined]);
    expect(error).toHaveBeenCalledWith('Targa::load() - Not enough data to contain header');
    error.mockRestore();
});

/**
 * Codes have three bits, lowest first: clear is 4 and end is 5. Colour 1 gives 4 + (1 << 3) + (5
 * << 6) = 0x14c; the low byte stands here, and `gif` writes the high byte 1 after it.
 */
const COLOUR_CODES = [0x44, 0x4c, 0x54]; // one pixel of colour 0, 1 or 2 between a clear and an end code

/** A GIF of 2 × 1 pixels whose frames are one pixel each: colour, place, delay and disposal. */
function gif(...frames: { colour: number; x: number; delay: number; disposal?: number }[]): Uint8Array {
    const text = (value: string) => [...value].map((character) => character.charCodeAt(0));
    // The colour table holds red, green, blue and black. A frame's delay is in hundredths of a
    // second and must fit one byte; its disposal starts at bit 2 of the control flags.
    return Uint8Array.from([
        ...text('GIF89a'),
        ...[2, 0, 1, 0, 0x81, 0, 0],
        ...[255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0],
        ...frames.flatMap(({ colour, x, delay, disposal = 1 }) => [
            ...[0x21, 0xf9, 4, disposal << 2, delay, 0, 0, 0],
            ...[0x2c, x, 0, 0, 0, 1, 0, 1, 0, 0],
            ...[2, 2, COLOUR_CODES[colour], 1, 0],
        ]),
        0x3b,
    ]);
}

test('an animated GIF becomes a sheet of complete pictures', () => {
    const bytes = gif(
        { colour: 0, x: 0, delay: 0 },
        { colour: 1, x: 1, delay: 7, disposal: 3 },
        { colour: 2, x: 1, delay: 5, disposal: 2 },
        { colour: 1, x: 0, delay: 5 },
    );
    const red = [255, 0, 0, 255];
    const green = [0, 255, 0, 255];
    const blue = [0, 0, 255, 255];
    const clear = [0, 0, 0, 0];
    const callback = vi.fn(function (this: HTMLCanvasElement, _isLoaded: boolean, _name: string) {
        // Four frames at three per row need two rows, so the sheet is 3 × 2 wide and 2 × 1 high.
        // Delays become milliseconds, and a delay of 0 becomes 100.
        expect(this).toMatchObject({
            ...{ frameWidth: 2, frameHeight: 1, frameCount: 4, framesPerRow: 3, width: 6, height: 2 },
            frameDelays: [100, 70, 50, 50],
        });
        const frames = [0, 1, 2, 3].map((i) => [(i % 3) * 2, Math.floor(i / 3)]);
        // Disposal 3 takes the green pixel back before blue is drawn, and disposal 2 clears the
        // blue one. The last frame then covers red with green and leaves its right pixel clear.
        expect(frames.map(([x, y]) => [pixelAt(this, x, y), pixelAt(this, x + 1, y)])).toEqual([
            [red, clear],
            [red, green],
            [red, blue],
            [green, clear],
        ]);
    });
    ImageLoader.processGifToSpriteSheet(bytes, callback, 'emblem');
    expect(callback).toHaveBeenCalledWith(true, 'emblem');
});

test('a GIF that is damaged or has a huge frame is refused', () => {
    const error = vi.spyOn(console, 'error').mockReturnValue();
    const huge = gif({ colour: 0, x: 0, delay: 0 });
    // The header, screen and colours take 25 bytes and the control block 8, so the frame starts at
    // byte 33. Its width and height are bytes 38 to 41, and both become 65535.
    huge.fill(0xff, 38, 42);
    for (const bytes of [huge, gif(), new Uint8Array(3)]) {
        const callback = vi.fn();
        ImageLoader.processGifToSpriteSheet(bytes, callback);
        // One call with false alone: no second callback and no extra arguments.
        expect(callback.mock.calls).toEqual([[false]]);
    }
    error.mockRestore();
});
