import { mat4, vec3 } from 'gl-matrix';
import type { MapFog } from '../../renderer/map/mapState';
import type { ModelInstance } from './ModelInstance';
import type { ModelLight, ModelPainter } from './ModelPainter';
import type { Bounds } from './placeModel';

/** The scale of the map at its usual zoom. Larger models are scaled down to fit. */
const PIXELS_PER_CELL = 35;
const MARGIN = 0.9;
/** The portrait is seen a little from above; the world's y grows downward. */
const PITCH = (205 / 180) * Math.PI;
const RADIANS_PER_DIRECTION = Math.PI / 4;
/** Cells before and behind the model that are drawn. */
const DEPTH = 100;
const NO_FOG: Omit<MapFog, 'factor'> = { use: false, exist: false, near: 0, far: 1, color: [0, 0, 0] };
/** Light from the upper left in front of the model. */
const LIGHT: ModelLight = { direction: [-0.37, -0.74, -0.56] };

const view = mat4.create();
const projection = mat4.create();
const toView = mat4.create();
const corner = vec3.create();

/** Measures how far a model reaches to the sides, up and down, in cells of the view. */
function measure({ min, max }: Bounds, world: mat4): { side: number; top: number; bottom: number } {
    mat4.multiply(toView, view, world);
    const reach = { side: 0, top: -Infinity, bottom: Infinity };
    for (let bits = 0; bits < 8; bits++) {
        vec3.set(corner, (bits & 1 ? min : max)[0], (bits & 2 ? min : max)[1], (bits & 4 ? min : max)[2]);
        vec3.transformMat4(corner, corner, toView);
        reach.side = Math.max(reach.side, Math.abs(corner[0]));
        reach.top = Math.max(reach.top, corner[1]);
        reach.bottom = Math.min(reach.bottom, corner[1]);
    }
    return reach;
}

/** Draws into an off-screen picture, whose rows come back from the top down because the projection is upside down. */
function readPicture(gl: WebGL2RenderingContext, width: number, height: number, draw: () => void): Uint8ClampedArray {
    const pixels = new Uint8ClampedArray(width * height * 4);
    const before = gl.getParameter(gl.FRAMEBUFFER_BINDING) as WebGLFramebuffer | null;
    const viewport = gl.getParameter(gl.VIEWPORT) as Int32Array;
    const clearColor = gl.getParameter(gl.COLOR_CLEAR_VALUE) as Float32Array;
    const framebuffer = gl.createFramebuffer();
    const buffers = [
        [gl.COLOR_ATTACHMENT0, gl.RGBA8],
        [gl.DEPTH_ATTACHMENT, gl.DEPTH_COMPONENT16],
    ].map(([attachment, format]) => {
        const buffer = gl.createRenderbuffer();
        gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
        gl.bindRenderbuffer(gl.RENDERBUFFER, buffer);
        gl.renderbufferStorage(gl.RENDERBUFFER, format, width, height);
        gl.framebufferRenderbuffer(gl.FRAMEBUFFER, attachment, gl.RENDERBUFFER, buffer);
        return buffer;
    });
    gl.viewport(0, 0, width, height);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
    draw();
    gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    gl.bindFramebuffer(gl.FRAMEBUFFER, before);
    gl.bindRenderbuffer(gl.RENDERBUFFER, null);
    gl.viewport(viewport[0], viewport[1], viewport[2], viewport[3]);
    gl.clearColor(clearColor[0], clearColor[1], clearColor[2], clearColor[3]);
    gl.deleteFramebuffer(framebuffer);
    for (const buffer of buffers) gl.deleteRenderbuffer(buffer);
    return pixels;
}

/**
 * Draws a 3D model into a window's canvas, standing at the point (x, y). With a direction of 0, it faces the viewer.
 * The model must be on the GPU already.
 */
export function paintPortrait(
    gl: WebGL2RenderingContext,
    painter: ModelPainter,
    instance: ModelInstance,
    context: CanvasRenderingContext2D,
    x: number,
    y: number,
    facing: number,
    tick: number,
): void {
    const { width, height } = context.canvas;
    const bounds = instance.model.aabb;
    if (!bounds || width === 0 || height === 0) return;
    mat4.fromXRotation(view, PITCH);
    mat4.rotateY(view, view, facing * RADIANS_PER_DIRECTION);
    const { side, top, bottom } = measure(bounds, instance.getWorldMatrix());
    const room = Math.min(Math.min(x, width - x) / side, y / (top - bottom));
    const scale = Math.min(PIXELS_PER_CELL, room * MARGIN);
    mat4.fromScaling(projection, [(2 * scale) / width, (-2 * scale) / height, -1 / DEPTH]);
    projection[12] = (2 * x) / width - 1;
    projection[13] = (2 * (y + bottom * scale)) / height - 1;
    const pixels = readPicture(gl, width, height, () => {
        painter.begin(view, projection, NO_FOG, LIGHT);
        painter.draw(instance, 1, tick);
        painter.end();
    });
    context.putImageData(new ImageData(pixels as Uint8ClampedArray<ArrayBuffer>, width, height), 0, 0);
}
