/*
 * Draws a red wall into a small test view and checks how it fades, both through the strength that
 * `OccluderFade` reports and through pixels read back. The camera position, the focus and the
 * clock in `tick` are shared by the tests and set up anew for each one. Fading depends on GPU
 * queries answered some frames later, so the tests keep drawing frames until the expected state
 * appears.
 */
import { mat4, vec3 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createColorImage, createTestView } from '../../../../tools/testing/createTestView';
import { GraphicsPreferences } from '../../../preferences/GraphicsPreferences';
import { Camera } from '../../camera/Camera';
import { SpriteRenderer } from '../../sprites/SpriteRenderer';
import { MapModelRenderer } from './MapModelRenderer';
import { OccluderFade } from './OccluderFade';

const EYE = vec3.fromValues(4, 0, 20);
/**
 * With the eye at z 20 and the wall at z 10, a focus at z 0 lies behind the wall, and one at z 15
 * lies before it.
 */
const BEHIND_WALL = [4, 0, 0];
const BEFORE_WALL = [4, 0, 15];
const WHITE = [255, 255, 255];
const RED = [255, 0, 0];

/** A red wall across the view, ten units in front of the camera. */
const WALL = Float32Array.from(
    [
        [0, -4],
        [8, -4],
        [8, 4],
        [0, -4],
        [8, 4],
        [0, 4],
    ].flatMap(([x, y]) => [x, y, 10, 0, 0, 1, 0.5, 0.5, 1]),
);

let view: ReturnType<typeof createTestView>;
let modelView: mat4;
let projection: mat4;
let tick: number;

beforeEach(async () => {
    view = createTestView(8);
    modelView = mat4.fromTranslation(mat4.create(), vec3.negate(vec3.create(), EYE));
    // This undoes the shift in `modelView`, so the picture is that of `view.fromFront`, while
    // `beginFrame` still finds the eye at `EYE`.
    projection = mat4.translate(mat4.create(), view.fromFront, EYE);
    // The clock must not start at 0, because `beginFrame` takes a previous tick of 0 to mean that
    // there was no frame yet.
    tick = 1.8e12;
    Object.assign(GraphicsPreferences, { occluderFade: 'dither', occluderFadeRadius: 3, occluderFadeOpacity: 0.25 });
    Camera.state = Camera.states.isometric;
    vec3.copy(Camera.focus, BEHIND_WALL as [number, number, number]);
    SpriteRenderer.bind3DContext(view.gl, modelView, projection, view.fog);
    const infos = [{ filename: '', vertOffset: 0, vertCount: 6, texture: createColorImage('#f00') }];
    MapModelRenderer.init(view.gl, { buffer: WALL, infos });
    // The first queries find nothing, because the texture hasn't loaded.
    await expect
        .poll(() => {
            // No time passes here, so the strength stays 0 however many frames the loading takes.
            drawFrame(0);
            return view.colorAt(0.5, 4);
        })
        .toEqual(RED);
});
afterEach(() => {
    MapModelRenderer.free(view.gl);
    // Clears the strength and the pending queries, which would otherwise carry over into the next
    // test.
    OccluderFade.free(view.gl);
    Object.assign(GraphicsPreferences, GraphicsPreferences.defaults);
});

/** Draws a frame and returns how strong the fading is. */
function drawFrame(elapsedMs: number): number {
    tick += elapsedMs;
    view.clear(1, 1, 1);
    OccluderFade.beginFrame(view.gl, modelView, tick);
    MapModelRenderer.render(view.gl, modelView, projection, [] as never, view.fog, view.light);
    return OccluderFade.getStrength();
}

async function fadeFully(): Promise<void> {
    await expect.poll(() => drawFrame(100)).toBe(1);
}

test('a wall fades out while it hides the player, and comes back afterwards', async () => {
    // Steps of 1 ms add just 1/150 each, which leaves room for the 75 / 150 = 0.5 below without
    // reaching the limit of 1.
    await expect.poll(() => drawFrame(1)).toBeGreaterThan(0);
    const risen = OccluderFade.getStrength();
    expect(drawFrame(75) - risen).toBeCloseTo(0.5);
    expect(drawFrame(100)).toBe(1);

    vec3.copy(Camera.focus, BEFORE_WALL as [number, number, number]);
    await expect.poll(() => drawFrame(1)).toBeLessThan(1);
    const fallen = OccluderFade.getStrength();
    // A step counts as 100 ms at the longest, so the strength falls by 100 / 300 and not to 0.
    expect(fallen - drawFrame(1000)).toBeCloseTo(1 / 3);
});

test('dithering keeps a quarter of the pixels in the middle and all of them at the edge', async () => {
    await fadeFully();
    const countRed = (x: number) => {
        const pixels = Array.from({ length: 16 }, (_, i) => view.colorAt(x + (i % 4) / 10, 4 + Math.floor(i / 4) / 10));
        return pixels.filter((pixel) => pixel.join() === RED.join()).length;
    };
    // In the middle, visibility is the opacity of 0.25, which exceeds the thresholds 0.5/16 to
    // 3.5/16: 4 of 16 pixels. At x 0.2, the wall is more than the radius of 3 away from the line
    // of sight, so all stay.
    expect([countRed(4), countRed(0.2)]).toEqual([4, 16]);
    expect(OccluderFade.needsBlendPass()).toBe(false);
});

test('blending first leaves a hole for the things behind the wall, and then covers them thinly', async () => {
    GraphicsPreferences.occluderFade = 'alpha';
    await fadeFully();
    expect([view.colorAt(4, 4), view.colorAt(0.5, 4)]).toEqual([WHITE, RED]);
    MapModelRenderer.renderFaded(view.gl, modelView, projection, [] as never, view.fog, view.light);
    // Red at an opacity of 0.25 over white leaves 255 * 0.75 = 191 in green and blue.
    expect([view.colorAt(4, 4), view.colorAt(0.5, 4)]).toEqual([[255, 191, 191], RED]);
    // If depth writing stayed off, the next clear would not reset the depth buffer.
    expect(view.gl.getParameter(view.gl.DEPTH_WRITEMASK)).toBe(true);
});

test.each([
    ['switched off', () => Object.assign(GraphicsPreferences, { occluderFade: 'off' })],
    ['seen through the eyes of the player', () => Object.assign(Camera, { state: Camera.states.first_person })],
])('models become solid at once when fading is %s', async (_, stop) => {
    await fadeFully();
    stop();
    // An ordinary fade would lose just 1/300 in this 1 ms frame.
    expect(drawFrame(1)).toBe(0);
    expect(view.colorAt(4, 4)).toEqual(RED);
});
