/*
 * Draws a row of squares with the renderer for models that don't move and compares the colour in
 * the middle of each cell. The background is blue, so a square that isn't drawn reads as [0, 0,
 * 255]. Textures load later, so the first comparison after `init` polls.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import type { StaticModelsData } from '../../../core/files/ThreadMessages';
import { MapPreferences } from '../../../preferences/MapPreferences';
import { MapModelRenderer } from './MapModelRenderer';

/**
 * The y axis points down, so a surface that faces up has a negative y.
 */
const UP = [0, -1, 0];

let view: ReturnType<typeof createTestView>;
beforeEach(() => {
    view = createTestView(4);
});
afterEach(() => {
    MapModelRenderer.free(view.gl);
    // The preference is shared by all tests, and one of them turns it off.
    MapPreferences.lightmap = true;
});

/** Squares side by side, each one cell wide and with its own texture. */
function createModels(...squares: { color: string; alpha?: number; normal?: number[] }[]): StaticModelsData {
    // Each square has two triangles, so 6 vertices of 9 floats: position, normal, texture
    // coordinates and alpha. The order must match the renderer's layout.
    const vertices = squares.flatMap(({ alpha = 1, normal = UP }, x) =>
        [
            [x, 0],
            [x + 1, 0],
            [x + 1, 1],
            [x, 0],
            [x + 1, 1],
            [x, 1],
        ].flatMap(([px, pz]) => [px, 0, pz, ...normal, 0.5, 0.5, alpha]),
    );
    const infos = squares.map(({ color }, i) => ({
        filename: '',
        vertOffset: i * 6,
        vertCount: 6,
        texture: color ? createColorImage(color) : null,
    }));
    return { buffer: Float32Array.from(vertices), infos };
}

function draw(): number[][] {
    view.clear(0, 0, 1);
    MapModelRenderer.render(view.gl, view.modelView, view.fromAbove, [] as never, view.fog, view.light);
    return [0.5, 1.5, 2.5, 3.5].map((x) => view.colorAt(x, 0.5));
}

test('every part shows its texture, except for transparent texels and missing pictures', async () => {
    const squares = [{ color: '#f00' }, { color: '' }, { color: 'transparent' }, { color: '#0f0', alpha: 0.5 }];
    MapModelRenderer.init(view.gl, createModels(...squares));
    // The last square mixes half of its green with half of the blue behind it: 255 * 0.5 is about
    // 128.
    await expect.poll(draw).toEqual([
        [255, 0, 0],
        [0, 0, 255],
        [0, 0, 255],
        [0, 128, 128],
    ]);
});

test('the light on a surface depends on its direction, unless map lighting is off', async () => {
    Object.assign(view.light, { diffuse: [0.4, 0.4, 0.4], ambient: [0.2, 0.2, 0.2], env: [1, 1, 0] });
    MapModelRenderer.init(view.gl, createModels({ color: '#fff' }, { color: '#fff', normal: [1, 0, 0] }));
    // Facing the light gives 0.4 + 0.2 = 0.6, or 153 of 255. The sideways square gets only the
    // ambient 0.2, or 51. Blue is 0 because `env` limits it to 0.
    const lit = [153, 153, 0];
    await expect.poll(() => draw().slice(0, 2)).toEqual([lit, [51, 51, 0]]);
    MapPreferences.lightmap = false;
    expect(draw().slice(0, 2)).toEqual([lit, lit]);
});

test('leaving a map while it loads frees everything', async () => {
    const before = view.countObjects();
    MapModelRenderer.init(view.gl, createModels({ color: '#f00' }, { color: '#f00' }));
    // The second map replaces the first while its textures still load, so these must neither
    // appear nor stay in memory.
    MapModelRenderer.init(view.gl, createModels({ color: '#0f0' }));
    await expect.poll(() => draw()[0]).toEqual([0, 255, 0]);
    MapModelRenderer.free(view.gl);
    await expect.poll(() => view.countObjects()).toBe(before);
    // After `free`, drawing does nothing and the blue background remains.
    expect(draw()[0]).toEqual([0, 0, 255]);
});
