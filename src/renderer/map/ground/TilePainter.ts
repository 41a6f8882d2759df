/*
 * Draws squares of one colour on map cells, using a program and a quad that each painter owns. A
 * caller binds once with the matrices and the colour, then draws any number of tiles, for which
 * only the position changes. After free the painter can't draw any more.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { WebGL } from '../../../core/gl/WebGL';
import { uploadVertices } from '../uploadVertices';
import { worldUniforms } from '../worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './TilePainter.glsl';

/**
 * Two triangles of three corners each, with two floats per corner.
 */
const QUAD = Float32Array.of(-1, -1, 1, -1, 1, 1, 1, 1, -1, 1, -1, -1);
/** The distance from the middle of a cell to its edges. */
const HALF_CELL = 0.5;

/** Fills cells with a colour. */
export class TilePainter {
    private readonly owned = new Disposables();
    private readonly gl: WebGL2RenderingContext;
    private readonly program: ShaderProgram;
    private readonly vertexArray: WebGLVertexArrayObject;

    constructor(gl: WebGL2RenderingContext) {
        this.gl = gl;
        this.program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        this.owned.add(() => gl.deleteProgram(this.program));
        this.vertexArray = uploadVertices(gl, this.program, QUAD, { aPosition: 2 }, this.owned);
    }

    /**
     * Must come before draw, which relies on the program and the vertex array set here. The vertex
     * array stays bound afterwards, so the caller has to unbind it.
     */
    bind(modelView: ReadonlyMat4, projection: ReadonlyMat4, [r, g, b, a]: readonly number[]): void {
        const { gl, program } = this;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        gl.uniform1f(program.uniform.uSize, HALF_CELL);
        gl.uniform4f(program.uniform.uColor, r, g, b, a);
        gl.bindVertexArray(this.vertexArray);
    }

    /** Draws a tile. The position is the cell's x and y, and the height. */
    draw(position: ArrayLike<number>): void {
        const { gl, program } = this;
        // Reads the position at the moment of drawing, so a caller may change the list between
        // frames.
        gl.uniform3f(program.uniform.uPosition, position[0], position[1], position[2]);
        gl.drawArrays(gl.TRIANGLES, 0, QUAD.length / 2);
    }

    free(): void {
        this.owned.dispose();
    }
}
