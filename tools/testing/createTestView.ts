import { mat4 } from 'gl-matrix';
import { WebGL } from '../../src/core/gl/WebGL';
import type { MapFog, MapLight } from '../../src/renderer/map/mapState';

const PIXELS_PER_CELL = 10;
const CREATED_KINDS = ['Texture', 'Buffer', 'VertexArray', 'Program', 'Framebuffer', 'Renderbuffer', 'Query'] as const;

/** For tests: counts the objects that live in a context from now on. */
export function countObjects(gl: WebGL2RenderingContext): () => number {
    const alive = new Set<unknown>();
    for (const kind of CREATED_KINDS) {
        const create = gl[`create${kind}`].bind(gl);
        const remove = gl[`delete${kind}`].bind(gl) as (object: unknown) => void;
        const counted = {
            [`create${kind}`]: () => {
                const object = create();
                alive.add(object);
                return object;
            },
            [`delete${kind}`]: (object: unknown) => {
                alive.delete(object);
                remove(object);
            },
        };
        Object.assign(gl, counted);
    }
    return () => alive.size;
}

/** For tests: a small scene of `cells` × `cells` cells seen from above, in white light without fog. */
export function createTestView(cells: number, { antialias = false } = {}) {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = cells * PIXELS_PER_CELL;
    const gl = WebGL.getContext(canvas, { alpha: false, antialias, preserveDrawingBuffer: true });
    gl.enable(gl.DEPTH_TEST);
    gl.depthFunc(gl.LEQUAL);
    gl.enable(gl.BLEND);
    gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    const scale = 2 / cells;
    const fog: MapFog = { use: true, exist: false, near: 0, far: 0.5, factor: 1, color: [0, 0, 1] };
    const light: MapLight = {
        longitude: 0,
        latitude: 0,
        opacity: 1,
        direction: [0, -1, 0],
        diffuse: [0, 0, 0],
        ambient: [1, 1, 1],
        env: [1, 1, 1],
    };
    return {
        gl,
        fog,
        light,
        countObjects: countObjects(gl),
        modelView: mat4.create(),
        /** A view from above: x to the right, z down, and higher points in front. */
        fromAbove: mat4.fromValues(scale, 0, 0, 0, 0, 0, 0.01, 0, 0, -scale, 0, 0, -1, 1, 0, 1),
        /** x to the right, y down from the middle, and greater z in front. */
        fromFront: mat4.fromValues(scale, 0, 0, 0, 0, -scale, 0, 0, 0, 0, -0.01, 0, -1, 0, 0, 1),

        clear(red = 0, green = 0, blue = 0): void {
            gl.clearColor(red, green, blue, 1);
            gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
        },

        /** Red, green and blue at a place in cells from the upper left. */
        colorAt(x: number, y: number): number[] {
            const pixel = new Uint8Array(4);
            const row = canvas.height - 1 - Math.floor(y * PIXELS_PER_CELL);
            gl.readPixels(Math.floor(x * PIXELS_PER_CELL), row, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
            return [...pixel.subarray(0, 3)];
        },
    };
}

/** The address of a picture of one colour. */
export function createColorImage(color: string, size = 4): string {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = size;
    const context = canvas.getContext('2d');
    if (context) {
        context.fillStyle = color;
        context.fillRect(0, 0, size, size);
    }
    return canvas.toDataURL();
}
