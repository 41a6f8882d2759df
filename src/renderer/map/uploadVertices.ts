/*
 * Creates a static vertex buffer with its vertex array, and hands the deletion of both to `owned`.
 */
import type { Disposables } from '../../core/Disposables';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { createVertexArray } from './createVertexArray';

/** Stores vertices that never change in a buffer, and creates their vertex array. */
export function uploadVertices(
    gl: WebGL2RenderingContext,
    program: ShaderProgram,
    vertices: Float32Array<ArrayBuffer>,
    layout: Readonly<Record<string, number>>,
    owned: Disposables,
): WebGLVertexArrayObject {
    const buffer = gl.createBuffer();
    // Registered before the next step, so the buffer is still released if creating the vertex
    // array throws.
    owned.add(() => gl.deleteBuffer(buffer));
    const vertexArray = createVertexArray(gl, program, buffer, layout);
    owned.add(() => gl.deleteVertexArray(vertexArray));
    // Bound explicitly, so the upload doesn't depend on what `createVertexArray` leaves bound.
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    gl.bufferData(gl.ARRAY_BUFFER, vertices, gl.STATIC_DRAW);
    return vertexArray;
}
