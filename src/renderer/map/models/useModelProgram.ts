import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import type { MapFog, MapLight } from '../mapState';
import { worldUniforms } from '../worldUniforms';

/** Starts using a program for map models and sets all uniforms of its fragment shader, except those for fading. */
export function useModelProgram(
    gl: WebGL2RenderingContext,
    program: ShaderProgram,
    modelView: ReadonlyMat4,
    projection: ReadonlyMat4,
    fog: MapFog,
    light: MapLight,
): void {
    gl.useProgram(program);
    worldUniforms.sendView(gl, program, modelView, projection);
    worldUniforms.sendLight(gl, program, light);
    worldUniforms.sendFog(gl, program, fog);
    gl.uniform1i(program.uniform.uDiffuse, 0);
    gl.activeTexture(gl.TEXTURE0);
}
