/*
 * Feeds hand-built sprite files to the SPR reader and checks the decoded frames, the compiled
 * output and the refusals. One mixed sprite with both kinds of frame serves several tests. It is
 * built anew for each use, so a sprite changed by `switchToRGBA` can't affect another test.
 */
import { expect, test } from 'vitest';
import { SPR } from './SPR';

const u16 = (value: number) => [value & 255, value >> 8];

/** A palette in which colour k is (k, 2, 3), but colour 7 is pure magenta. */
const PALETTE = Array.from({ length: 256 }, (_, k) => (k === 7 ? [255, 0, 255, 0] : [k, 2, 3, 0])).flat();

const file = (minor: number, major: number, ...body: number[]) => Uint8Array.of(0x53, 0x50, minor, major, ...body);

/**
 * A sprite of version 2.1 with frames of 5 x 1 and 3 x 2 palette pixels, and a true-colour frame of 1 x 2: red over
 * half-transparent blue.
 */
const mixedSprite = () =>
    file(
        ...[1, 2, ...u16(2), ...u16(1)],
        ...[...u16(5), ...u16(1), ...u16(4), 5, 0, 3, 7],
        ...[...u16(3), ...u16(2), ...u16(6), 1, 2, 3, 4, 5, 6],
        ...[...u16(1), ...u16(2), 128, 200, 0, 0, 255, 0, 0, 255],
        ...PALETTE,
    );

/**
 * Of these versions, only 2.0 has a second count, for true-colour frames. Pixels are stored
 * plainly here, without runs of zeros.
 */
const versions = [
    { name: '1.0 has no palette', bytes: file(0, 1, 1, 0, 2, 0, 1, 0, 8, 9), palette: undefined, rgba: 0 },
    { name: '1.1 has a palette', bytes: file(1, 1, 1, 0, 2, 0, 1, 0, 8, 9, ...PALETTE), palette: 1024, rgba: 0 },
    {
        name: '2.0 has true-colour frames too',
        bytes: file(0, 2, 1, 0, 1, 0, 2, 0, 1, 0, 8, 9, 1, 0, 1, 0, 255, 3, 2, 1, ...PALETTE),
        palette: 1024,
        rgba: 1,
    },
];
for (const { name, bytes, palette, rgba } of versions) {
    test(`version ${name}`, () => {
        const sprite = new SPR(bytes);
        expect([...sprite.frames[0].data]).toEqual([8, 9]);
        expect(sprite.palette?.length).toBe(palette);
        // True-colour frames follow the indexed ones, so their first index equals the indexed
        // count, even when there are none.
        expect([sprite.rgba_index, sprite.rgba_count, sprite.frames.length]).toEqual([1, rgba, 1 + rgba]);
    });
}

test('a run of zeros has its stated length, 2 for a count of 0, and never goes beyond the frame', () => {
    const runs = (...code: number[]) => file(1, 2, 1, 0, 0, 0, 6, 0, 1, 0, ...u16(code.length), ...code, ...PALETTE);
    const pixels = (...code: number[]) => [...new SPR(runs(...code)).frames[0].data];
    // Here 0, 3 stands for three zeros. Below, 0, 0 gives two, and the unfilled end stays 0. In
    // the last case five zeros and the 9 fill the six pixels, so 8 and 7 are dropped.
    expect(pixels(5, 0, 3, 9, 0, 1)).toEqual([5, 0, 0, 0, 9, 0]);
    expect(pixels(5, 0, 0, 9)).toEqual([5, 0, 0, 9, 0, 0]);
    expect(pixels(0, 5, 9, 8, 7)).toEqual([0, 0, 0, 0, 0, 9]);
});

test('a frame of any usual size may end after its first pixels', () => {
    // Two bytes of code are accepted for 300 x 200 = 60,000 pixels; the rest stay 0.
    const code = file(1, 2, 1, 0, 0, 0, ...u16(300), ...u16(200), ...u16(2), 5, 9, ...PALETTE);
    const { data } = new SPR(code).frames[0];
    expect([data.length, data[0], data[1], data.lastIndexOf(9)]).toEqual([60_000, 5, 9, 1]);
});

test('compiles frames centred in sides of powers of two, without magenta', () => {
    const { frames, ...rest } = new SPR(mixedSprite()).compile();
    expect(rest).toMatchObject({ rgba_index: 2, old_rgba_index: 2 });
    // Width 5 grows to 8 with one empty column on the left, and 3 grows to 4 with none. The
    // magenta 7 becomes 0. True-colour rows are flipped, and their bytes go from alpha, blue,
    // green, red to RGBA.
    expect(frames.map(({ data, ...frame }) => ({ ...frame, data: [...data] }))).toEqual([
        { type: 0, width: 8, height: 1, originalWidth: 5, originalHeight: 1, data: [0, 5, 0, 0, 0, 0, 0, 0] },
        { type: 0, width: 4, height: 2, originalWidth: 3, originalHeight: 2, data: [1, 2, 3, 0, 4, 5, 6, 0] },
        { type: 1, width: 1, height: 2, originalWidth: 1, originalHeight: 2, data: [255, 0, 0, 255, 0, 0, 200, 128] },
    ]);
});

test('switchToRGBA colours the indexed frames; only index 0 becomes transparent', () => {
    const sprite = new SPR(mixedSprite());
    sprite.switchToRGBA();
    const compiled = sprite.compile();
    expect(compiled).toMatchObject({ rgba_index: 0, old_rgba_index: 2 });
    const [run, rows] = compiled.frames;
    // Bytes 4 to 23 are pixels 1 to 5 of the padded row; magenta now stays, opaque.
    expect([...run!.data.slice(4, 24)]).toEqual([5, 2, 3, 255, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 255, 0, 255, 255]);
    expect([...rows!.data.slice(16, 20)]).toEqual([4, 2, 3, 255]);
});

test('a frame without area compiles to an empty one', () => {
    const frames = new SPR(file(1, 1, 1, 0, 0, 0, 5, 0, ...PALETTE)).compile().frames;
    expect(frames[0]).toMatchObject({ width: 0, height: 8, data: new Uint8Array() });
});

/**
 * The cut at 20 bytes leaves only the width of the second frame. Both negative sides are -1, whose
 * product 1 would fit the four bytes that follow, so checking the area alone would miss them.
 */
const damaged = [
    { name: 'another signature', bytes: Uint8Array.of(0x41, 0x43, 1, 2), error: 'Incorrect header "AC", must be "SP"' },
    { name: 'cut inside a frame', bytes: mixedSprite().slice(0, 20), error: RangeError },
    {
        name: 'a frame larger than its code can fill',
        bytes: file(1, 2, 1, 0, 0, 0, 255, 255, 255, 255, 2, 0, 0, 255, ...PALETTE),
        error: '2 bytes are no frame of 65535 x 65535',
    },
    { name: 'cut inside the palette', bytes: mixedSprite().slice(0, -8), error: RangeError },
    {
        name: 'a negative true-colour side',
        bytes: file(0, 2, 0, 0, 1, 0, 255, 255, 255, 255, 1, 2, 3, 4, ...PALETTE),
        error: RangeError,
    },
];
for (const { name, bytes, error } of damaged) {
    test(`refuses ${name}`, () => expect(() => new SPR(bytes)).toThrow(error));
}

test('reads a sprite inside a larger buffer', () => {
    const archive = new Uint8Array([9, 9, 9, ...mixedSprite(), 9]);
    // The view starts at byte 3 of its buffer, so positions must count from the view's start.
    expect(new SPR(archive.subarray(3, -1)).compile()).toEqual(new SPR(mixedSprite()).compile());
});
