/*
 * Draws one tile of water at chosen ticks and reads pixels back to check the animation, the
 * transparency, the fog and the waves. Each picture has its own shade of red, so a pixel tells
 * which one was drawn. Object counts show whether textures that arrive late are freed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import { WaterRenderer, type WaterSurface } from './WaterRenderer';

/**
 * Red is eight times the picture's number, up to 248 for number 31, so dividing by 8 gives the
 * number back.
 */
const FRAMES = Array.from({ length: 32 }, (_, i) => createColorImage(`rgb(${i * 8}, 0, 200)`));
/** One ground tile at height 0. */
const MESH = Float32Array.of(
    ...[0, 0, 0, 0, 0, 2, 0, 0, 1, 0, 2, 0, 2, 1, 1],
    ...[2, 0, 2, 1, 1, 0, 0, 2, 0, 1, 0, 0, 0, 0, 0],
);

/**
 * Type 4 is opaque, which keeps the colours exact. An animSpeed of 3 means three steps of 1/60
 * second, or 50 ms, for a picture.
 */
const createWater = (changes: Partial<WaterSurface> = {}): WaterSurface => ({
    type: 4,
    waveHeight: 0,
    waveSpeed: 2,
    wavePitch: 0,
    animSpeed: 3,
    images: FRAMES,
    mesh: MESH,
    vertCount: 6,
    ...changes,
});

let view: ReturnType<typeof createTestView>;
beforeEach(() => {
    view = createTestView(2);
});
afterEach(() => WaterRenderer.free(view.gl));

function drawAt(tick: number, projection = view.fromAbove): void {
    view.clear();
    WaterRenderer.render(view.gl, view.modelView, projection, view.fog, view.light, tick);
}

const frameAt = (tick: number) => {
    drawAt(tick);
    return view.colorAt(1, 1)[0] / 8;
};

async function initWhenLoaded(water: WaterSurface): Promise<void> {
    WaterRenderer.init(view.gl, water);
    // While a picture is missing, the one drawn before stays visible, so each number is polled
    // until its own picture appears.
    for (let frame = 0; frame < 32; frame++) await expect.poll(() => frameAt(frame * 50 + 10)).toBe(frame);
}

test('each picture of the water is shown for its time, and after the last one they start again', async () => {
    await initWhenLoaded(createWater());
    // All 32 pictures take 1600 ms, so 1599 still shows the last one and 1601 the first.
    expect([0, 49, 51, 1599, 1601].map(frameAt)).toEqual([0, 0, 1, 31, 0]);
    // A tick as large as a clock time in milliseconds must work too; 1.8e12 is a whole multiple of
    // 1600.
    expect(frameAt(1.8e12 + 1)).toBe(0);
});

test('most water is transparent, has fog, and does not hide things that are drawn later', async () => {
    await initWhenLoaded(createWater());
    expect(view.colorAt(1, 1)[2]).toBe(200);
    WaterRenderer.init(view.gl, createWater({ type: 0 }));
    // The first picture has no red, so the poll goes on to compare blue: 200 × 0.64 = 128.
    await expect.poll(() => frameAt(0) || view.colorAt(1, 1)[2]).toBe(128);
    view.fog.exist = true;
    view.fog.color = [0, 1, 0];
    drawAt(0);
    // The fog replaces the water's colour but not its opacity: 255 × 0.64 = 163.
    expect(view.colorAt(1, 1)).toEqual([0, 163, 0]);
    expect(view.gl.getParameter(view.gl.DEPTH_WRITEMASK)).toBe(true);
});

test('the surface rises and falls with the wave', async () => {
    await initWhenLoaded(createWater({ waveHeight: 0.5, waveSpeed: 90, wavePitch: 0 }));
    // A view from above, tilted so that heights can be seen: y moves the picture down.
    const tilted = [...view.fromAbove] as unknown as typeof view.fromAbove;
    tilted[5] = -1;
    const isWaterAt = (tick: number, y: number) => {
        drawAt(tick, tilted);
        return view.colorAt(1, y)[2] > 0;
    };
    const step = 1000 / 60;
    // At step 1 the angle is 90 - 180 = -90 degrees, so the surface is at -0.5 and shifts up in
    // the picture. At step 3 it is 90 degrees, and the surface shifts down by the same amount.
    expect([0.25, 1.75].map((y) => isWaterAt(step, y))).toEqual([true, false]);
    expect([0.25, 1.75].map((y) => isWaterAt(3 * step, y))).toEqual([false, true]);
});

test('leaving a map while it loads frees its water, and a map without water loads none', async () => {
    const before = view.countObjects();
    WaterRenderer.init(view.gl, createWater({ vertCount: 0 }));
    expect(view.countObjects()).toBe(before);
    // This water is replaced at once, so its pictures arrive for a map that is gone and have to be
    // deleted then.
    WaterRenderer.init(view.gl, createWater());
    await initWhenLoaded(createWater());
    WaterRenderer.free(view.gl);
    await expect.poll(() => view.countObjects()).toBe(before);
});
