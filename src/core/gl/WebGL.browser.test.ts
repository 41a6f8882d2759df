/*
 * Runs the WebGL helpers and the browser check in a real browser. The GL tests each make a context
 * on a new canvas, so they share no GL state, and they spy on real GL calls to see what was
 * created or uploaded. Spies are restored after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { BrowserContext } from '../BrowserContext';
import { WebGL } from './WebGL';

/**
 * The byte order mark and the line break stand before the version on purpose: `trimStart` removes
 * both, and without it this shader would not compile.
 */
const VERTEX = `\ufeff
    #version 300 es
    in vec2 aPosition;
    uniform vec2 uOffset;
    void main() { gl_Position = vec4(aPosition + uOffset, 0.0, 1.0); }`;
const FRAGMENT = `#version 300 es
    precision highp float;
    uniform vec4 uColor;
    out vec4 color;
    void main() { color = uColor; }`;

const createContext = () => WebGL.getContext(document.createElement('canvas'));

afterEach(() => vi.restoreAllMocks());

test('links a program and finds the locations of its variables', () => {
    const gl = createContext();
    const program = WebGL.createShaderProgram(gl, VERTEX, FRAGMENT);
    expect(program.attribute).toEqual({ aPosition: gl.getAttribLocation(program, 'aPosition') });
    expect(Object.keys(program.uniform).sort()).toEqual(['uColor', 'uOffset']);
    gl.useProgram(program);
    gl.uniform4f(program.uniform.uColor, 1, 0, 0, 1);
    expect(gl.getError()).toBe(gl.NO_ERROR);
});

test('the error of a broken shader names its kind, and no GL object is left', () => {
    const gl = createContext();
    const created = vi.spyOn(gl, 'createShader');
    vi.spyOn(console, 'error').mockReturnValue();
    const broken = FRAGMENT.replace('color = uColor', 'color = missing');
    expect(() => WebGL.createShaderProgram(gl, VERTEX, broken)).toThrow(/Fail to compile Fragment shader: .*missing/s);
    // Both shaders compile here, but the vertex shader has no output for this input, so the
    // failure comes from linking.
    const unlinked = FRAGMENT.replace('uniform vec4 uColor', 'in vec4 uColor');
    expect(() => WebGL.createShaderProgram(gl, VERTEX, unlinked)).toThrow(/Fail to link shaders : .*uColor/s);
    // Two failed programs with two shaders each make four results.
    expect(created.mock.results.map(({ value }) => gl.isShader(value))).toEqual([false, false, false, false]);
});

test('the sides of a texture become powers of two', async () => {
    const gl = createContext();
    const upload = vi.spyOn(gl, 'texImage2D');
    const image = new OffscreenCanvas(300, 65);
    image.getContext('2d');
    const address = URL.createObjectURL(await image.convertToBlob());
    const texture = await new Promise<WebGLTexture>((resolve) => WebGL.texture(gl, address, resolve));
    URL.revokeObjectURL(address);
    expect(gl.isTexture(texture)).toBe(true);
    // Argument 5 is the source in the short form of `texImage2D`: 300 grows to 512 and 65 to 128.
    expect(upload.mock.calls[0][5]).toMatchObject({ width: 512, height: 128 });
    expect([1, 64, 65, 1000].map(WebGL.toPowerOfTwo)).toEqual([1, 64, 128, 1024]);
});

test('a browser without workers gets a message, and this one can run the game', () => {
    vi.stubGlobal('Worker', undefined);
    vi.spyOn(console, 'warn').mockReturnValue();
    let message: unknown;
    try {
        BrowserContext.checkSupport();
    } catch (thrown) {
        message = thrown;
    }
    // Restoring mocks leaves stubbed globals alone, so `Worker` must come back here, before the
    // second check.
    vi.unstubAllGlobals();
    expect(message).toContain('Threads (Web Worker API)');
    expect(() => BrowserContext.checkSupport()).not.toThrow();
});
