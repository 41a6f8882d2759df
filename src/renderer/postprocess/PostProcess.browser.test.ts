import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebGL } from '../../core/gl/WebGL';
import { GraphicsPreferences } from '../../preferences/GraphicsPreferences';
import { BloomPass } from './BloomPass';
import { CartoonPass } from './CartoonPass';
import { CasPass } from './CasPass';
import { FxaaPass } from './FxaaPass';
import { LensBlurPass } from './LensBlurPass';
import { PostProcess, type PostProcessPass } from './PostProcess';
import { UpsamplingPass } from './UpsamplingPass';
import { VerticalFlip } from './VerticalFlip';
import { VibrancePass } from './VibrancePass';

const SIDE = 64;
const CHAIN = [BloomPass, LensBlurPass, FxaaPass, CasPass, CartoonPass, VibrancePass, VerticalFlip, UpsamplingPass];
const { defaults } = GraphicsPreferences;

type Colour = readonly [number, number, number];
type Area = readonly [x: number, y: number, width: number, height: number, colour: Colour];

let gl: WebGL2RenderingContext;

beforeEach(() => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = SIDE;
    gl = WebGL.getContext(canvas);
    // The GL state as the renderer sets it, and as a scene may leave it.
    gl.enable(gl.DEPTH_TEST);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE);
    for (const pass of CHAIN) PostProcess.register(pass, gl);
});

afterEach(() => {
    expect(gl.getError()).toBe(gl.NO_ERROR);
    PostProcess.clean(gl);
    Object.assign(GraphicsPreferences, defaults);
    gl.getExtension('WEBGL_lose_context')?.loseContext();
});

/**
 * Draws rectangles and runs the effects over them. Sizes are parts of the picture, counted from its lower left corner.
 */
function draw(...scene: Area[]): void {
    gl.clearColor(0, 0, 0, 1);
    PostProcess.prepare(gl);
    const [, , width, height] = gl.getParameter(gl.VIEWPORT);
    gl.enable(gl.SCISSOR_TEST);
    for (const [x, y, areaWidth, areaHeight, [red, green, blue]] of scene) {
        gl.scissor(x * width, y * height, areaWidth * width, areaHeight * height);
        gl.clearColor(red / 255, green / 255, blue / 255, 1);
        gl.clear(gl.COLOR_BUFFER_BIT);
    }
    gl.disable(gl.SCISSOR_TEST);
    // When the effects run, the clear colour may still be that of the sky.
    gl.clearColor(0.2, 0.4, 0.6, 1);
    PostProcess.render(gl);
}

function readPixel(x: number, y: number): number[] {
    const pixel = new Uint8Array(4);
    gl.readPixels(x, y, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return Array.from(pixel.subarray(0, 3));
}

const fill = (colour: Colour): Area => [0, 0, 1, 1, colour];
const leftHalf = (colour: Colour): Area => [0, 0, 0.5, 1, colour];

interface Effect {
    name: string;
    settings: Partial<typeof defaults>;
    scene: Area[];
    at: [number, number];
    colour: Colour;
}

const effects: Effect[] = [
    { name: 'no pass', settings: {}, scene: [fill([90, 60, 30])], at: [9, 9], colour: [90, 60, 30] },
    {
        name: 'bloom of a bright area',
        settings: { bloom: true, bloomIntensity: 1 },
        scene: [fill([230, 230, 230])],
        at: [32, 32],
        // Of the brightness 0.902, bloom keeps 0.0999. So the colour grows by 11.1 %.
        colour: [255, 255, 255],
    },
    {
        name: 'bloom of a dark area',
        settings: { bloom: true, bloomIntensity: 1 },
        scene: [fill([120, 120, 120])],
        at: [32, 32],
        colour: [120, 120, 120],
    },
    {
        name: 'lens blur in the centre',
        settings: { blur: true, blurIntensity: 8 },
        scene: [leftHalf([200, 200, 200])],
        at: [31, 32],
        colour: [200, 200, 200],
    },
    {
        name: 'sharpening of black',
        settings: { casEnabled: true },
        scene: [],
        at: [5, 5],
        colour: [0, 0, 0],
    },
    {
        name: 'sharpening of an even area',
        settings: { casEnabled: true, casContrast: 1, casSharpening: 0 },
        scene: [fill([100, 150, 200])],
        at: [5, 5],
        colour: [100, 150, 200],
    },
    {
        name: 'sharpening beside an edge',
        settings: { casEnabled: true, casContrast: 1 },
        scene: [fill([102, 102, 102]), leftHalf([51, 51, 51])],
        at: [32, 30],
        // In the shader, `smallest` is 0.2 + 0.2, `largest` 0.4 + 0.4, `room` 0.5 and `weight` -0.1414. The result is
        // (1.4 * -0.1414 + 0.4) / 0.4343 = 0.4651.
        colour: [119, 119, 119],
    },
    {
        name: 'ink on an edge',
        settings: { cartoonEnabled: true, cartoonPower: 0.5, cartoonEdgeSlope: 1 },
        scene: [fill([255, 255, 255]), leftHalf([128, 128, 128])],
        at: [32, 30],
        // The brightness changes by 127/255 along both diagonals, so the result is 1 - 0.5 * 2 * (127/255)² = 0.752.
        colour: [192, 192, 192],
    },
    {
        name: 'vibrance, of which 0 counts as the default',
        settings: { vibranceEnabled: true, vibrance: 0 },
        scene: [fill([200, 100, 100])],
        at: [9, 9],
        // The brightness is 121.27. Each channel's distance from it is multiplied by 1 + 0.15 * (1 - 0.392) = 1.0912.
        colour: [207, 98, 98],
    },
    {
        name: 'three passes in a row, reduced',
        settings: { vibranceEnabled: true, vibrance: 0, casEnabled: true, performanceMode: true },
        scene: [fill([200, 100, 100])],
        at: [60, 60],
        colour: [207, 98, 98],
    },
];
for (const { name, settings, scene, at, colour } of effects) {
    test(`draws ${name}`, () => {
        Object.assign(GraphicsPreferences, settings);
        draw(...scene);
        const pixel = readPixel(...at);
        for (let i = 0; i < 3; i++) expect(Math.abs(pixel[i] - colour[i]), `${pixel}`).toBeLessThanOrEqual(1);
    });
}

test('the lens blurs the corners', () => {
    Object.assign(GraphicsPreferences, { blur: true, blurIntensity: 8, blurArea: 1 });
    draw([0, 0, 1, 0.0625, [200, 200, 200]]);
    const [value] = readPixel(2, 3);
    expect(value).toBeGreaterThan(50);
    expect(value).toBeLessThan(190);
});

test('anti-aliasing smooths a diagonal edge and changes nothing else', () => {
    GraphicsPreferences.fxaaEnabled = true;
    draw(...Array.from({ length: SIDE }, (_, y): Area => [0, y / SIDE, y / SIDE, 1 / SIDE, [240, 240, 240]]));
    const [edge] = readPixel(30, 30);
    expect(edge).toBeGreaterThan(20);
    expect(edge).toBeLessThan(220);
    expect([readPixel(28, 30), readPixel(31, 30)]).toEqual([
        [240, 240, 240],
        [0, 0, 0],
    ]);
});

test('the flipped picture stays upside down until the map is left', () => {
    VerticalFlip.setActive(true);
    draw([0, 0, 1, 0.5, [200, 0, 0]]);
    expect([readPixel(5, 5), readPixel(5, 60)]).toEqual([
        [0, 0, 0],
        [200, 0, 0],
    ]);
    VerticalFlip.clean(gl);
    expect(VerticalFlip.isActive()).toBe(false);
});

test('in performance mode, width and height have three quarters of the pixels', () => {
    gl.canvas.width = 1001;
    gl.canvas.height = 601;
    GraphicsPreferences.performanceMode = true;
    PostProcess.prepare(gl);
    expect(Array.from(gl.getParameter(gl.VIEWPORT))).toEqual([0, 0, 750, 450]);
});

test('an effect that could not be built or lacks a function is skipped', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const broken = { program: () => undefined, isActive: () => true, init() {}, render: vi.fn(), clean() {} };
    const { clean: _, ...incomplete } = { ...broken, init: vi.fn() };
    PostProcess.register(broken, gl);
    PostProcess.register(incomplete as unknown as PostProcessPass, gl);
    draw(fill([90, 60, 30]));
    expect(readPixel(5, 5)).toEqual([90, 60, 30]);
    expect(broken.render).not.toHaveBeenCalled();
    expect(incomplete.init).not.toHaveBeenCalled();
    log.mockRestore();
});

test('every effect works again after the context was lost, even if it was switched off', async () => {
    draw(fill([90, 60, 30]));
    const { canvas } = gl;
    const loss = gl.getExtension('WEBGL_lose_context');
    canvas.addEventListener('webglcontextlost', (event) => event.preventDefault());
    const lost = new Promise((resolve) => canvas.addEventListener('webglcontextlost', resolve));
    const restored = new Promise((resolve) => canvas.addEventListener('webglcontextrestored', resolve));
    loss?.loseContext();
    await lost;
    // The browser refuses to restore a context during the event of its loss.
    setTimeout(() => loss?.restoreContext());
    await restored;
    gl.getError();
    PostProcess.restartModules(gl);
    Object.assign(GraphicsPreferences, { vibranceEnabled: true, bloom: true, performanceMode: true });
    draw(fill([200, 100, 100]));
    expect(readPixel(9, 9)).toEqual([207, 98, 98]);
});
