import { mat4, type ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';

/** The map's fog; sprites are fogged only when both `use` and `exist` are set. */
export interface Fog {
    use: boolean;
    exist: boolean;
    near: number;
    far: number;
    color: ArrayLike<number>;
}

/**
 * The camera and fog for drawing sprites. Both sprite programs use it, the one for single sprites and the one for many.
 */
export class SpriteView {
    private readonly modelView = mat4.create();
    private readonly viewModel = mat4.create();
    private readonly projection = mat4.create();
    private readonly fogColor = new Float32Array(3);
    private isFogged = false;
    private fogNear = 0;
    private fogFar = 0;
    private cameraZoom = 1;

    set(modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog, cameraZoom: number): void {
        mat4.copy(this.modelView, modelView);
        mat4.invert(this.viewModel, modelView);
        mat4.copy(this.projection, projection);
        this.isFogged = fog.use && fog.exist;
        this.fogNear = fog.near;
        this.fogFar = fog.far;
        this.fogColor.set(fog.color);
        this.cameraZoom = cameraZoom;
    }

    send(gl: WebGL2RenderingContext, { uniform }: ShaderProgram): void {
        gl.uniformMatrix4fv(uniform.uModelViewMat, false, this.modelView);
        gl.uniformMatrix4fv(uniform.uViewModelMat, false, this.viewModel);
        gl.uniformMatrix4fv(uniform.uProjectionMat, false, this.projection);
        gl.uniform1f(uniform.uCameraZoom, this.cameraZoom);
        gl.uniform1i(uniform.uFogUse, this.isFogged ? 1 : 0);
        gl.uniform1f(uniform.uFogNear, this.fogNear);
        gl.uniform1f(uniform.uFogFar, this.fogFar);
        gl.uniform3fv(uniform.uFogColor, this.fogColor);
    }
}
