import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import type { AnimatedModelData } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { WebGL } from '../../../core/gl/WebGL';
import type { MapFog, MapLight } from '../mapState';
import { AnimatedModel } from './AnimatedModel';
import { VERTEX_SHADER } from './AnimatedModelRenderer.glsl';
import { FRAGMENT_SHADER } from './modelSurface.glsl';
import { OccluderFade } from './OccluderFade';
import { useModelProgram } from './useModelProgram';

let models: AnimatedModel[] = [];
/** The program for animated models, which stays for the next map. */
let program: ShaderProgram | undefined;
/** Whether the program was checked for this map. Each check waits for the GPU, so there is only one for all models. */
let isChecked = false;

function prepare(gl: WebGL2RenderingContext): ShaderProgram {
    // After a loss of the context, the old program is invalid.
    if (!program || !(isChecked || gl.isProgram(program))) {
        program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    }
    isChecked = true;
    return program;
}

function drawModels(): void {
    for (const model of models) model.draw();
}

/** Draws the animated models of the current map. */
export const AnimatedModelRenderer = {
    prepare,

    add(gl: WebGL2RenderingContext, model: AnimatedModelData): void {
        if (model.nodes.length === 0 || model.instances.length === 0) return;
        models.push(new AnimatedModel(gl, prepare(gl), model));
    },

    free(_gl: WebGL2RenderingContext): void {
        for (const model of models) model.dispose();
        models = [];
        isChecked = false;
    },

    hasAnimatedModels: (): boolean => models.length > 0,

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        _normalMat: ReadonlyMat3,
        fog: MapFog,
        light: MapLight,
        tick: number,
    ): void {
        if (!program || models.length === 0) return;
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1f(program.uniform.uLightOpacity, light.opacity);
        gl.uniform1i(program.uniform.uMatrixTexture, 1);
        for (const model of models) model.update(tick);
        OccluderFade.renderOpaque(gl, program.uniform, drawModels);
        OccluderFade.renderQuery(gl, program.uniform, drawModels, OccluderFade.QUERY.ANIMATED);
        gl.bindVertexArray(null);
    },

    /** Draws the transparent parts of models that hide the player. Everything behind them must be drawn before. */
    renderFaded(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        _normalMat: ReadonlyMat3,
        fog: MapFog,
        light: MapLight,
    ): void {
        if (!program || models.length === 0 || !OccluderFade.needsBlendPass()) return;
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1f(program.uniform.uLightOpacity, light.opacity);
        gl.uniform1i(program.uniform.uMatrixTexture, 1);
        OccluderFade.renderBlend(gl, program.uniform, drawModels);
        gl.bindVertexArray(null);
    },
};
