import type { SpriteImage } from './loadSprite';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './Renderer.glsl';

/** The parts of a colour, each from 0 to 1. */
export type Color = readonly [red: number, green: number, blue: number, opacity: number];
export type Point = readonly [x: number, y: number];

export interface TextureRecord {
    readonly texture: WebGLTexture;
    readonly width: number;
    readonly height: number;
}

const ATTRIBUTES = [
    { name: 'a_pos', floats: 2, offset: 0 },
    { name: 'a_uv', floats: 2, offset: 8 },
    { name: 'a_color', floats: 4, offset: 16 },
];
const VERTEX_FLOATS = 8;
const MAX_PIXEL_RATIO = 2;
const WHITE: Color = [1, 1, 1, 1];
/** The two triangles of a sprite. Coordinates are shares of its size, from the top left. */
const CORNERS: readonly Point[] = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 0],
    [1, 1],
    [0, 1],
];

function linkProgram(gl: WebGLRenderingContext): WebGLProgram {
    const program = gl.createProgram();
    for (const [stage, source] of [
        [gl.VERTEX_SHADER, VERTEX_SHADER],
        [gl.FRAGMENT_SHADER, FRAGMENT_SHADER],
    ] as const) {
        const shader = gl.createShader(stage)!;
        gl.shaderSource(shader, source);
        gl.compileShader(shader);
        if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(shader) ?? '');
        gl.attachShader(program, shader);
    }
    gl.linkProgram(program);
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program) ?? '');
    return program;
}

/**
 * Draws flat shapes and sprites, measured in CSS pixels. It uses only WebGL 1, so that the touch test runs on any
 * phone.
 */
export class Renderer {
    readonly canvas: HTMLCanvasElement;
    readonly gl: WebGLRenderingContext;
    readonly vertices: number[] = [];
    readonly program: WebGLProgram;
    readonly sizeUniform: WebGLUniformLocation | null;
    readonly buffer: WebGLBuffer;
    /** A white texture for drawing plain shapes. */
    readonly white: TextureRecord;
    readonly description: string;
    /** Number of draw calls since `begin`. */
    drawCalls = 0;
    width = 0;
    height = 0;

    constructor(canvas: HTMLCanvasElement) {
        const gl = canvas.getContext('webgl', { alpha: false, antialias: false, powerPreference: 'high-performance' });
        if (!gl) throw new Error('WebGL is unavailable on this device.');
        this.canvas = canvas;
        this.gl = gl;
        this.program = linkProgram(gl);
        gl.useProgram(this.program);
        this.sizeUniform = gl.getUniformLocation(this.program, 'u_size');
        this.buffer = gl.createBuffer();
        gl.bindBuffer(gl.ARRAY_BUFFER, this.buffer);
        for (const { name, floats, offset } of ATTRIBUTES) {
            const location = gl.getAttribLocation(this.program, name);
            gl.enableVertexAttribArray(location);
            gl.vertexAttribPointer(location, floats, gl.FLOAT, false, VERTEX_FLOATS * 4, offset);
        }
        gl.enable(gl.BLEND);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
        this.white = this.texture({ width: 1, height: 1, rgba: Uint8Array.of(255, 255, 255, 255) });
        this.description = gl.getParameter(gl.VERSION);
    }

    resize(): void {
        const { canvas, gl } = this;
        const ratio = Math.min(window.devicePixelRatio || 1, MAX_PIXEL_RATIO);
        this.width = window.innerWidth;
        this.height = window.innerHeight;
        canvas.width = Math.round(this.width * ratio);
        canvas.height = Math.round(this.height * ratio);
        gl.viewport(0, 0, canvas.width, canvas.height);
        gl.uniform2f(this.sizeUniform, this.width, this.height);
    }

    texture({ width, height, rgba }: SpriteImage): TextureRecord {
        const { gl } = this;
        const texture = gl.createTexture();
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, rgba);
        for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER])
            gl.texParameteri(gl.TEXTURE_2D, filter, gl.NEAREST);
        for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T])
            gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
        return { texture, width, height };
    }

    begin(): void {
        this.vertices.length = 0;
        this.drawCalls = 0;
        this.gl.clearColor(0.055, 0.19, 0.18, 1);
        this.gl.clear(this.gl.COLOR_BUFFER_BIT);
    }

    point(x: number, y: number, color: Color, u = 0, v = 0): void {
        this.vertices.push(x, y, u, v, ...color);
    }

    /** Draws a convex polygon. */
    polygon(points: readonly Point[], color: Color): void {
        for (let i = 1; i < points.length - 1; i++) {
            this.point(...points[0], color);
            this.point(...points[i], color);
            this.point(...points[i + 1], color);
        }
    }

    circle(x: number, y: number, rx: number, ry: number, color: Color, segments = 24): void {
        const step = (2 * Math.PI) / segments;
        const toPoint = (_: unknown, i: number): Point => [x + Math.cos(i * step) * rx, y + Math.sin(i * step) * ry];
        this.polygon(Array.from({ length: segments }, toPoint), color);
    }

    line(x1: number, y1: number, x2: number, y2: number, width: number, color: Color): void {
        const share = width / (2 * (Math.hypot(x2 - x1, y2 - y1) || 1));
        const dx = (y1 - y2) * share;
        const dy = (x2 - x1) * share;
        this.polygon(
            [
                [x1 + dx, y1 + dy],
                [x2 + dx, y2 + dy],
                [x2 - dx, y2 - dy],
                [x1 - dx, y1 - dy],
            ],
            color,
        );
    }

    flush({ texture }: TextureRecord = this.white): void {
        const { gl, vertices } = this;
        if (vertices.length === 0) return;
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(vertices), gl.DYNAMIC_DRAW);
        gl.drawArrays(gl.TRIANGLES, 0, vertices.length / VERTEX_FLOATS);
        vertices.length = 0;
        this.drawCalls++;
    }

    /** Draws a sprite with the middle of its bottom edge at (x, y). */
    sprite(texture: TextureRecord, x: number, y: number, scale = 1, flip = false): void {
        this.flush();
        const width = texture.width * scale;
        const height = texture.height * scale;
        for (const [u, v] of CORNERS)
            this.point(x + (u - 0.5) * width, y + (v - 1) * height, WHITE, flip ? 1 - u : u, v);
        this.flush(texture);
    }
}
