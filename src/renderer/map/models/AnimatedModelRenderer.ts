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
/** Stays for the next map. */
let program: ShaderProgram | undefined;
/** Asking the context about the program waits for the GPU, so it is asked once for a map and not for every model. */
let isChecked = false;

function prepare(gl: WebGL2RenderingContext): ShaderProgram {
    // A program of a lost context is none any more.
    if (!program || !(isChecked || gl.isProgram(program))) {
        program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    }
    isChecked = true;
    return program;
}

function drawModels(): void {
    for (const model of models) model.draw();
}

/** The models of the current map that move. */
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

    /** Adds the see-through parts, once everything that they may hide has been drawn. */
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
