import type { ShaderProgram } from '../../core/gl/ShaderProgram';

const STRIDE = 16;
/** The position and texture coordinates of each corner, in the order of a triangle strip. */
const CORNERS = [...[-0.5, 0.5, 0, 0], ...[0.5, 0.5, 1, 0], ...[-0.5, -0.5, 0, 1], ...[0.5, -0.5, 1, 1]];

/** The square that every sprite is drawn on. */
export class SpriteQuad {
    static readonly CORNER_COUNT = 4;
    private readonly gl: WebGL2RenderingContext;
    private readonly buffer: WebGLBuffer;

    constructor(gl: WebGL2RenderingContext) {
        this.gl = gl;
        this.buffer = gl.createBuffer();
        gl.bindBuffer(gl.ARRAY_BUFFER, this.buffer);
        gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(CORNERS), gl.STATIC_DRAW);
    }

    /** Makes a program read its corners from this buffer. */
    bind({ attribute }: ShaderProgram): void {
        const { gl } = this;
        gl.bindBuffer(gl.ARRAY_BUFFER, this.buffer);
        gl.vertexAttribPointer(attribute.aPosition, 2, gl.FLOAT, false, STRIDE, 0);
        gl.vertexAttribPointer(attribute.aTextureCoord, 2, gl.FLOAT, false, STRIDE, 8);
        gl.enableVertexAttribArray(attribute.aPosition);
        gl.enableVertexAttribArray(attribute.aTextureCoord);
    }
}
