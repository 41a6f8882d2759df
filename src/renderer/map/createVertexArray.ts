import type { ShaderProgram } from '../../core/gl/ShaderProgram';

const FLOAT_BYTES = 4;

/** Describes a buffer of floats: the attributes of one vertex in their order, each with its number of floats. */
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
        // The compiler drops attributes that its program doesn't need.
        if (name in attribute) {
            gl.enableVertexAttribArray(attribute[name]);
            gl.vertexAttribPointer(attribute[name], floats, gl.FLOAT, false, stride, offset);
        }
        offset += floats * FLOAT_BYTES;
    }
    gl.bindVertexArray(null);
    return vertexArray;
}
