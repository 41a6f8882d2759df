/*
 * Draws skinned models in a pass of begin(), any number of draw() calls and end(). begin() stores
 * the camera and the light and sends what is the same for the whole pass; draw() then sends the
 * matrices, pose, colours and opacity of one instance and leaves its screen rectangle on it for
 * picking. The program is made in the constructor and belongs to that context, so a painter cannot
 * be used after the context is lost.
 */
import { mat3, mat4, type ReadonlyMat4, vec3 } from 'gl-matrix';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { WebGL } from '../../core/gl/WebGL';
import type { MapFog, MapLight } from '../../renderer/map/mapState';
import { worldUniforms } from '../../renderer/map/worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './GR2ModelRenderer.glsl';
import type { ModelInstance } from './ModelInstance';
import type { LightingKind } from './modelCatalogue';
import { findScreenRect, isNearView } from './placeModel';

const ALPHA_REF = 207 / 255;

const grey = (level: number) => new Float32Array(3).fill(level / 255);
const DEFAULT_DIFFUSE = grey(128);
const DEFAULT_AMBIENT = grey(127);
const DEFAULT_ENV = grey(255);
const FLAG_DIFFUSE = grey(100);

/** Light on a model. Its direction is given in the world, not in the camera's view. */
export type ModelLight = Pick<MapLight, 'direction'> & Partial<MapLight>;

/**
 * Scratch space shared by all painters, which spares allocations in every frame. Its contents hold
 * only until the next begin() or draw().
 */
const viewRotation = mat3.create();
const lightDirection = vec3.create();
const instanceView = mat4.create();
const normalMatrix = mat3.create();
const clipMatrix = mat4.create();

/** Draws skinned models with one program. */
export class ModelPainter {
    readonly program: ShaderProgram;
    private readonly gl: WebGL2RenderingContext;
    private readonly modelView = mat4.create();
    private readonly projection = mat4.create();
    private readonly viewProjection = mat4.create();
    private readonly mapDiffuse = new Float32Array(3);
    private readonly mapAmbient = new Float32Array(3);
    private readonly flagAmbient = new Float32Array(3);
    private wasBlending = false;

    constructor(gl: WebGL2RenderingContext) {
        this.gl = gl;
        this.program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    }

    begin(modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Omit<MapFog, 'factor'>, light: ModelLight): void {
        const { gl, program, mapAmbient } = this;
        const { uniform } = program;
        mat4.copy(this.modelView, modelView);
        mat4.copy(this.projection, projection);
        mat4.multiply(this.viewProjection, projection, modelView);
        this.mapDiffuse.set(light.diffuse ?? DEFAULT_DIFFUSE);
        mapAmbient.set(light.ambient ?? DEFAULT_AMBIENT);
        // Flags take the brightness of the map's ambient light but not its hue. An ambient of (1,
        // 0.5, 0) becomes 0.299 + 0.2935 = 0.5925 in all three channels.
        this.flagAmbient.fill(0.299 * mapAmbient[0] + 0.587 * mapAmbient[1] + 0.114 * mapAmbient[2]);
        // The shader compares the light with normals that are relative to the camera, so the light's direction must be,
        // too.
        vec3.transformMat3(lightDirection, light.direction, mat3.fromMat4(viewRotation, modelView));

        gl.useProgram(program);
        gl.uniformMatrix4fv(uniform.uProjectionMat, false, projection);
        gl.uniform3fv(uniform.uLightDirection, vec3.normalize(lightDirection, lightDirection));
        gl.uniform1f(uniform.uLightOpacity, light.opacity ?? 1);
        gl.uniform3fv(uniform.uLightEnv, light.env ?? DEFAULT_ENV);
        gl.uniform1f(uniform.uAlphaRef, ALPHA_REF);
        worldUniforms.sendFog(gl, program, fog);
        gl.activeTexture(gl.TEXTURE0);
        gl.uniform1i(uniform.uDiffuse, 0);
        // Must be read before blending is switched off, as end() restores the state from it.
        this.wasBlending = gl.isEnabled(gl.BLEND);
        gl.disable(gl.BLEND);
        gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
    }

    /** Draws an instance and finds its rectangle for picking. Its model must be on the GPU. */
    draw(instance: ModelInstance, alpha: number, tick: number): void {
        const { gl } = this;
        const { uniform } = this.program;
        const { model, actor, entity } = instance;
        // Cleared first, so that an instance skipped below cannot be picked where it stood in an
        // earlier frame.
        instance.screenRect = null;
        // A skipped instance does not advance its actor either. Looping actions lose nothing by
        // that, since their time is counted from the start tick.
        if (entity?.culled || !isNearView(this.viewProjection, instance.pos)) return;

        // Chooses the slot and time that the pose below is made from, so it has to come first.
        actor.update(model.animations, tick);
        mat4.multiply(instanceView, this.modelView, instance.getWorldMatrix());
        // Models without an entity get no rectangle, and so cannot be picked.
        if (entity && model.aabb) {
            mat4.multiply(clipMatrix, this.projection, instanceView);
            instance.screenRect = findScreenRect(instance.ownRect, clipMatrix, this.projection);
        }
        // A fully transparent model must not be drawn: it would still write its depth and hide the sprites behind it.
        if (alpha === 0) return;

        mat3.normalFromMat4(normalMatrix, instanceView);
        gl.uniformMatrix4fv(uniform.uModelViewMat, false, instanceView);
        gl.uniformMatrix3fv(uniform.uNormalMat, false, normalMatrix);
        // The location of the first element is enough to send the whole array of matrices at once.
        gl.uniformMatrix4fv(uniform['uBones[0]'], false, model.poses.get(model, actor.animIndex, actor.t));
        this.sendLightColors(model.lighting);
        gl.uniform1f(uniform.uAlpha, alpha);
        if (alpha < 1) gl.enable(gl.BLEND);
        for (const { vao, count, tex, emblem } of model.submeshes) {
            // A flag without an emblem has no texture for this part, which is then left out.
            const texture = emblem ? instance.emblem.texture : tex;
            if (!texture) continue;
            gl.bindTexture(gl.TEXTURE_2D, texture);
            gl.bindVertexArray(vao);
            gl.drawElements(gl.TRIANGLES, count, gl.UNSIGNED_SHORT, 0);
        }
        // The next instance may be opaque and relies on blending being off.
        if (alpha < 1) gl.disable(gl.BLEND);
    }

    end(): void {
        const { gl } = this;
        // A vertex array left bound would take up the index buffer that other code binds next, and
        // the last model would lose its own.
        gl.bindVertexArray(null);
        if (this.wasBlending) gl.enable(gl.BLEND);
    }

    /**
     * Models without a lighting kind take the map's colours, and those with one take fixed greys.
     * Flags are the exception: their diffuse grey is fixed, but their ambient follows the map's
     * brightness.
     */
    private sendLightColors(kind: LightingKind | undefined): void {
        const { uniform } = this.program;
        let diffuse = kind ? DEFAULT_DIFFUSE : this.mapDiffuse;
        let ambient = kind ? DEFAULT_AMBIENT : this.mapAmbient;
        if (kind === 'flag') {
            diffuse = FLAG_DIFFUSE;
            ambient = this.flagAmbient;
        }
        this.gl.uniform3fv(uniform.uLightDiffuse, diffuse);
        this.gl.uniform3fv(uniform.uLightAmbient, ambient);
    }
}
