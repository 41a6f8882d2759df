import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import type { MapFog, MapLight } from '../mapState';
import { worldUniforms } from '../worldUniforms';

/** Makes a program of map models current, with all that its fragment stage needs but the fading. */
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
