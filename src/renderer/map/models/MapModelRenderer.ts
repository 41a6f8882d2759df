import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import { releaseImage } from '../../../core/files/releaseImage';
import type { LoadedTexture, StaticModelsData } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { WebGL } from '../../../core/gl/WebGL';
import { MapPreferences } from '../../../preferences/MapPreferences';
import type { MapFog, MapLight } from '../mapState';
import { uploadVertices } from '../uploadVertices';
import { VERTEX_SHADER } from './MapModelRenderer.glsl';
import { FRAGMENT_SHADER } from './modelSurface.glsl';
import { OccluderFade } from './OccluderFade';
import { useModelProgram } from './useModelProgram';

const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aAlpha: 1 };

/** What is drawn with one texture, and only once that has loaded. */
interface TexturedRun {
    readonly vertOffset: number;
    readonly vertCount: number;
    texture?: WebGLTexture;
}

const owned = new Disposables();
/** Counts the maps, so that a texture that comes too late is recognised. */
let generation = 0;
let program: ShaderProgram | undefined;
let vertexArray: WebGLVertexArrayObject | null = null;
let runs: readonly TexturedRun[] = [];
let drawModels = () => {};

function loadTexture(gl: WebGL2RenderingContext, image: LoadedTexture, users: readonly TexturedRun[]): void {
    const loaded = generation;
    // An image that can't be read never calls back.
    if (typeof image === 'string') owned.add(() => releaseImage(image));
    WebGL.texture(gl, image, (texture) => {
        releaseImage(image);
        if (loaded !== generation) {
            gl.deleteTexture(texture);
            return;
        }
        owned.add(() => gl.deleteTexture(texture));
        for (const run of users) run.texture = texture;
    });
}

function drawRuns(gl: WebGL2RenderingContext): void {
    gl.bindVertexArray(vertexArray);
    for (const { texture, vertOffset, vertCount } of runs) {
        if (!texture) continue;
        gl.bindTexture(gl.TEXTURE_2D, texture);
        gl.drawArrays(gl.TRIANGLES, vertOffset, vertCount);
    }
    gl.bindVertexArray(null);
}

/** The models of the current map that don't move, merged by texture. */
export const MapModelRenderer = {
    init(gl: WebGL2RenderingContext, { buffer, infos }: StaticModelsData): void {
        MapModelRenderer.free(gl);
        const created = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        owned.add(() => gl.deleteProgram(created));
        program = created;
        vertexArray = uploadVertices(gl, created, buffer, LAYOUT, owned);
        runs = infos.map(({ vertOffset, vertCount }) => ({ vertOffset, vertCount }));
        drawModels = () => drawRuns(gl);
        for (const image of new Set(infos.map((info) => info.texture))) {
            const users = runs.filter((_, run) => infos[run].texture === image);
            loadTexture(gl, image, users);
        }
    },

    free(_gl: WebGL2RenderingContext): void {
        generation++;
        owned.dispose();
        program = undefined;
        vertexArray = null;
        runs = [];
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        _normalMat: ReadonlyMat3,
        fog: MapFog,
        light: MapLight,
    ): void {
        if (!program) return;
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1i(program.uniform.uLightMapUse, MapPreferences.lightmap ? 1 : 0);
        OccluderFade.renderOpaque(gl, program.uniform, drawModels);
        OccluderFade.renderQuery(gl, program.uniform, drawModels, OccluderFade.QUERY.MODELS);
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
        if (!program || !OccluderFade.needsBlendPass()) return;
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1i(program.uniform.uLightMapUse, MapPreferences.lightmap ? 1 : 0);
        OccluderFade.renderBlend(gl, program.uniform, drawModels);
    },
};
