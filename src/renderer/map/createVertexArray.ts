import type { ShaderProgram } from '../../core/gl/ShaderProgram';

const FLOAT_BYTES = 4;

/**
 * Creates a vertex array for a buffer of floats. `attributes` lists those of one vertex in order, with their numbers of
 * floats.
 */
export function createVertexArray(
    gl: WebGL2RenderingContext,
    { attribute }: ShaderProgram,
    buffer: WebGLBuffer,
    layout: Readonly<Record<string, number>>,
): WebGLVertexArrayObject {
    const vertexArray = gl.createVertexArray();
    const stride = Object.values(layout).reduce((sum, floats) => sum + floats, 0) * FLOAT_BYTES;
    gl.bindVertexArray(vertexArray);
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    let offset = 0;
    for (const [name, floats] of Object.entries(layout)) {
        // The compiler removes attributes that the program doesn't use, so these are skipped.
        if (name in attribute) {
            gl.enableVertexAttribArray(attribute[name]);
            gl.vertexAttribPointer(attribute[name], floats, gl.FLOAT, false, stride, offset);
        }
        offset += floats * FLOAT_BYTES;
    }
    gl.bindVertexArray(null);
    return vertexArray;
}
