import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { worldUniforms } from '../../renderer/map/worldUniforms';
import type { Fog } from '../../renderer/sprites/SpriteView';
import type { EffectPosition } from '../effectTypes';
import { type EffectShader, EffectStore, type StaticMesh } from './EffectStore';

/** Draws with one shader, from `begin` to `end`. It keeps no GL object from one pass to the next. */
export class EffectPainter {
    /** The uniforms of the current pass. */
    uniform: ShaderProgram['uniform'] = {};
    private readonly shader: EffectShader;

    constructor(shader: EffectShader) {
        this.shader = shader;
    }

    /** Restores the GL state that effects may have changed. */
    static end(gl: WebGL2RenderingContext): void {
        gl.bindVertexArray(null);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
        gl.enable(gl.DEPTH_TEST);
        gl.depthMask(true);
    }

    getProgram(gl: WebGL2RenderingContext): ShaderProgram {
        return EffectStore.program(gl, this.shader);
    }

    /**
     * Starts drawing transparent effects. They write no depth, so they don't hide what is drawn later, such as the feet
     * of a character on them.
     */
    begin(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        const program = this.getProgram(gl);
        this.uniform = program.uniform;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendFog(gl, program, fog);
        gl.uniform1i(program.uniform.uDiffuse, 0);
        gl.activeTexture(gl.TEXTURE0);
        gl.depthMask(false);
    }

    beginSolid(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        this.begin(gl, modelView, projection, fog);
        gl.depthMask(true);
    }

    /** Starts drawing light, which is added to the colours behind it. */
    beginGlow(gl: WebGL2RenderingContext, modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog): void {
        this.begin(gl, modelView, projection, fog);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE);
    }

    place(gl: WebGL2RenderingContext, position: EffectPosition): void {
        gl.uniform3f(this.uniform.uPosition, position[0], position[1], position[2]);
    }

    draw(gl: WebGL2RenderingContext, mesh: StaticMesh): void {
        gl.bindVertexArray(EffectStore.vertexArray(gl, this.shader, mesh));
        gl.drawArrays(gl.TRIANGLES, 0, mesh.vertexCount);
    }
}
