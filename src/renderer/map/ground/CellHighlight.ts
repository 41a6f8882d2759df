/*
 * Draws a tinted picture over one map cell, with each corner at the height of the ground. The init
 * method builds the program and a buffer for four vertices, then requests the image, and render
 * draws nothing until that image has arrived. The buffer is rewritten only when the cell differs
 * from the one shown last. The GPU objects are registered in one list that free disposes, so the
 * module holds the state of one map at a time.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import { Client } from '../../../core/files/Client';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { uploadTexture } from '../../../core/gl/uploadTexture';
import { WebGL } from '../../../core/gl/WebGL';
import { ImageLoader, type ImageSource } from '../../../core/images/ImageLoader';
import { createVertexArray } from '../createVertexArray';
import { WalkGrid } from '../grid/WalkGrid';
import type { MapFog } from '../mapState';
import { worldUniforms } from '../worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './CellHighlight.glsl';

const IMAGE = 'data/texture/grid.tga';
const TINT = 'rgb(50, 240, 160)';
const OPACITY = 0.6;
const LAYOUT = { aPosition: 3, aTextureCoord: 2 };
/**
 * The sum of the sizes in LAYOUT: three floats of position and two of texture coordinate.
 */
const FLOATS_PER_VERTEX = 5;

const owned = new Disposables();
/** The number of maps so far. An image that was requested for an earlier map is ignored. */
let generation = 0;
let program: ShaderProgram | undefined;
let buffer: WebGLBuffer | null = null;
let vertexArray: WebGLVertexArrayObject | null = null;
let texture: WebGLTexture | undefined;
/** The four corners of the marked cell (shownX, shownY). */
const vertices = Float32Array.of(0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 1);
/**
 * NaN equals no number, so the first render after init or free sees a changed cell and fills the
 * buffer.
 */
let shownX = Number.NaN;
let shownY = Number.NaN;

function tintImage(image: HTMLCanvasElement): HTMLCanvasElement {
    const canvas = document.createElement('canvas');
    canvas.width = WebGL.toPowerOfTwo(image.width);
    canvas.height = WebGL.toPowerOfTwo(image.height);
    const context = canvas.getContext('2d');
    if (!context) throw new Error('CellHighlight::init() - No 2D canvas context');
    // This applies to both drawing steps. The picture gets 0.6 of its own opacity, and the fill
    // then mixes 60% tint with 40% picture.
    context.globalAlpha = OPACITY;
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
    // With source-atop the fill keeps the opacity that is already there, so transparent parts of
    // the picture stay transparent.
    context.globalCompositeOperation = 'source-atop';
    context.fillStyle = TINT;
    context.fillRect(0, 0, canvas.width, canvas.height);
    return canvas;
}

function loadTexture(gl: WebGL2RenderingContext): void {
    const loaded = generation;
    Client.loadFile<ImageSource>(IMAGE, (image) =>
        ImageLoader.load(image, function (isLoaded) {
            if (!isLoaded || loaded !== generation) return;
            // The loader passes the picture as `this`, so the callback has to be a function and
            // not an arrow.
            const created = uploadTexture(gl, tintImage(this), { filter: gl.LINEAR });
            owned.add(() => gl.deleteTexture(created));
            texture = created;
        }),
    );
}

function moveTo(gl: WebGL2RenderingContext, x: number, y: number): void {
    const cell = WalkGrid.getCell(x, y);
    // Bit 0 of the corner number steps in x and bit 1 in y. Corner 2 starts at float 10 and gets
    // (x, y + 1), which matches its texture coordinate (0, 1). The last two floats of a vertex
    // never change.
    for (let corner = 0; corner < 4; corner++) {
        const at = corner * FLOATS_PER_VERTEX;
        vertices[at] = x + (corner & 1);
        vertices[at + 1] = cell[corner];
        vertices[at + 2] = y + (corner >> 1);
    }
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    gl.bufferSubData(gl.ARRAY_BUFFER, 0, vertices);
    shownX = x;
    shownY = y;
}

/** The square on the cell under the pointer. */
export const CellHighlight = {
    init(gl: WebGL2RenderingContext): void {
        CellHighlight.free(gl);
        const created = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        owned.add(() => gl.deleteProgram(created));
        program = created;
        buffer = gl.createBuffer();
        owned.add(() => gl.deleteBuffer(buffer));
        vertexArray = createVertexArray(gl, created, buffer, LAYOUT);
        owned.add(() => gl.deleteVertexArray(vertexArray));
        gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
        // Only reserves the 80 bytes; moveTo writes the contents before the first draw.
        gl.bufferData(gl.ARRAY_BUFFER, vertices.byteLength, gl.DYNAMIC_DRAW);
        loadTexture(gl);
    },

    free(_gl: WebGL2RenderingContext): void {
        generation++;
        // The callbacks for the buffer and the vertex array read these variables when they run, so
        // disposing has to come before clearing them.
        owned.dispose();
        program = texture = undefined;
        buffer = vertexArray = null;
        shownX = shownY = Number.NaN;
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        fog: MapFog,
        x: number,
        y: number,
    ): void {
        if (!program || !texture) return;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendFog(gl, program, fog);
        gl.uniform1i(program.uniform.uDiffuse, 0);
        if (x !== shownX || y !== shownY) moveTo(gl, x, y);
        gl.activeTexture(gl.TEXTURE0);
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.bindVertexArray(vertexArray);
        // The marker is transparent, so it must not hide other things on the same cell, which are drawn after it.
        gl.depthMask(false);
        // The strip makes two triangles from corners 0, 1, 2 and 1, 2, 3, which is why the corners
        // are not stored in order around the square.
        gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
        gl.depthMask(true);
        gl.bindVertexArray(null);
    },
};
