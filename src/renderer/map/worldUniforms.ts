/*
 * Copies the map's view, light and fog into the uniforms of a shader program. The methods keep no
 * state and don't depend on each other, so a program can take just the groups that it declares.
 */
import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import type { MapFog, MapLight } from './mapState';

/** Sets the uniforms that all programs of the map share; the program must be in use. */
export const worldUniforms = {
    sendView(
        gl: WebGL2RenderingContext,
        { uniform }: ShaderProgram,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
    ): void {
        // Matrices of gl-matrix are stored column by column, as GLSL expects, so they aren't
        // transposed.
        gl.uniformMatrix4fv(uniform.uModelViewMat, false, modelView);
        gl.uniformMatrix4fv(uniform.uProjectionMat, false, projection);
    },

    sendLight(gl: WebGL2RenderingContext, { uniform }: ShaderProgram, light: MapLight): void {
        gl.uniform3fv(uniform.uLightDirection, light.direction);
        gl.uniform3fv(uniform.uLightAmbient, light.ambient);
        gl.uniform3fv(uniform.uLightDiffuse, light.diffuse);
        gl.uniform3fv(uniform.uLightEnv, light.env);
    },

    sendFog(gl: WebGL2RenderingContext, { uniform }: ShaderProgram, fog: Omit<MapFog, 'factor'>): void {
        gl.uniform1i(uniform.uFogUse, fog.use && fog.exist ? 1 : 0);
        // The shader compares both distances with `gl_FragCoord.z / gl_FragCoord.w`: no fog up to
        // `near`, full fog from `far` on.
        gl.uniform1f(uniform.uFogNear, fog.near);
        gl.uniform1f(uniform.uFogFar, fog.far);
        gl.uniform3f(uniform.uFogColor, fog.color[0], fog.color[1], fog.color[2]);
    },
};
