import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { WebGL } from '../../core/gl/WebGL';
import { FRAGMENT_HEADER, VERTEX_SHADER } from './FullScreenFilter.glsl';
import { PostProcess, type RenderTarget } from './PostProcess';

/** Two triangles that cover the whole picture. */
const CORNERS = new Float32Array([-1, -1, 1, -1, -1, 1, -1, 1, 1, -1, 1, 1]);

/** Sets a filter's parameters. The source picture is bound to texture unit 0. */
export type SendUniforms = (gl: WebGL2RenderingContext, uniform: ShaderProgram['uniform']) => void;

/** A program that computes every pixel of the target from the source picture. */
export class FullScreenFilter {
    readonly program: ShaderProgram;
    private readonly buffer: WebGLBuffer;
    private readonly vertexArray: WebGLVertexArrayObject;

    /** `fragmentShader` is the code after `FRAGMENT_HEADER`. Throws when it can't be built. */
    constructor(gl: WebGL2RenderingContext, fragmentShader: string) {
        this.program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_HEADER + fragmentShader);
        this.buffer = gl.createBuffer();
        this.vertexArray = gl.createVertexArray();
        const { aPosition } = this.program.attribute;
        gl.bindVertexArray(this.vertexArray);
        gl.bindBuffer(gl.ARRAY_BUFFER, this.buffer);
        gl.bufferData(gl.ARRAY_BUFFER, CORNERS, gl.STATIC_DRAW);
        gl.enableVertexAttribArray(aPosition);
        gl.vertexAttribPointer(aPosition, 2, gl.FLOAT, false, 0, 0);
        gl.bindVertexArray(null);
        gl.bindBuffer(gl.ARRAY_BUFFER, null);
    }

    draw(
        gl: WebGL2RenderingContext,
        source: WebGLTexture,
        target: RenderTarget | undefined,
        sendUniforms?: SendUniforms,
    ): void {
        const { uniform } = this.program;
        PostProcess.beforeRenderPass(gl, target);
        gl.useProgram(this.program);
        gl.bindTexture(gl.TEXTURE_2D, source);
        gl.uniform1i(uniform.uScene, 0);
        gl.uniform2f(uniform.uTexel, 1 / gl.drawingBufferWidth, 1 / gl.drawingBufferHeight);
        sendUniforms?.(gl, uniform);
        gl.bindVertexArray(this.vertexArray);
        // The filter replaces all pixels, so the scene's blending must be off.
        gl.disable(gl.BLEND);
        gl.disable(gl.DEPTH_TEST);
        gl.drawArrays(gl.TRIANGLES, 0, CORNERS.length / 2);
        gl.enable(gl.DEPTH_TEST);
        gl.enable(gl.BLEND);
        gl.bindVertexArray(null);
        PostProcess.afterRenderPass(gl);
    }

    free(gl: WebGL2RenderingContext): void {
        // Objects of a lost context may not be deleted in the new one.
        if (!gl.isProgram(this.program)) return;
        gl.deleteProgram(this.program);
        gl.deleteBuffer(this.buffer);
        gl.deleteVertexArray(this.vertexArray);
    }
}
