/*
 * Draws the map's motionless models from one vertex buffer, with one draw call for each run of
 * vertices that shares a texture. `init` replaces the previous map, uploads the buffer and
 * requests the textures, which add their runs to the picture as they arrive. `render` then draws
 * the solid parts, and `renderFaded` the transparent ones later in the same frame. The state
 * belongs to the module, so there is one map at a time, and `free` releases it.
 */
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

/**
 * The number of floats for each attribute, 9 for a vertex, in the order in which the buffer holds
 * them.
 */
const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aAlpha: 1 };

/** A range of vertices with one texture. It is drawn once the texture has loaded. */
interface TexturedRun {
    readonly vertOffset: number;
    readonly vertCount: number;
    texture?: WebGLTexture;
}

/**
 * Holds what must be released with the current map. It is emptied by `free` and then used again
 * for the next map.
 */
const owned = new Disposables();
/** The number of maps so far. A texture that was requested for an earlier map is ignored. */
let generation = 0;
let program: ShaderProgram | undefined;
let vertexArray: WebGLVertexArrayObject | null = null;
let runs: readonly TexturedRun[] = [];
/**
 * `OccluderFade` calls this without arguments, once or more in a frame, so `init` binds the
 * context to it.
 */
let drawModels = () => {};

function loadTexture(gl: WebGL2RenderingContext, image: LoadedTexture, users: readonly TexturedRun[]): void {
    // Remembers the map that asked for the texture, for comparison when it arrives.
    const loaded = generation;
    // The callback isn't called for an image that can't be read, so the address is freed here.
    if (typeof image === 'string') owned.add(() => releaseImage(image));
    WebGL.texture(gl, image, (texture) => {
        // This comes before the check below because the image must also be released when its map
        // is gone.
        releaseImage(image);
        // `owned` and `runs` belong to another map by now, or to none, so the texture is deleted
        // instead of stored.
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
    // Keeps later buffer setup by other renderers from changing this vertex array.
    gl.bindVertexArray(null);
}

/** Draws the models of the current map that don't move. They are merged by texture. */
export const MapModelRenderer = {
    init(gl: WebGL2RenderingContext, { buffer, infos }: StaticModelsData): void {
        // Must come first: it empties `owned`, and its new generation makes textures still loading
        // for the old map outdated.
        MapModelRenderer.free(gl);
        const created = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
        owned.add(() => gl.deleteProgram(created));
        program = created;
        vertexArray = uploadVertices(gl, created, buffer, LAYOUT, owned);
        // Keeps the order of `infos`, because the filter below finds a run's image by its index.
        runs = infos.map(({ vertOffset, vertCount }) => ({ vertOffset, vertCount }));
        drawModels = () => drawRuns(gl);
        // An image used by several runs is uploaded once. For the textures A, B, A there are two
        // uploads, and the first one serves runs 0 and 2.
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
        // There is no program before the first `init` and after `free`.
        if (!program) return;
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1i(program.uniform.uLightMapUse, MapPreferences.lightmap ? 1 : 0);
        OccluderFade.renderOpaque(gl, program.uniform, drawModels);
        OccluderFade.renderQuery(gl, program.uniform, drawModels, OccluderFade.QUERY.MODELS);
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
        if (!program || !OccluderFade.needsBlendPass()) return;
        // Other renderers may have used their own programs since `render`, so the program and its
        // uniforms are set again.
        useModelProgram(gl, program, modelView, projection, fog, light);
        gl.uniform1i(program.uniform.uLightMapUse, MapPreferences.lightmap ? 1 : 0);
        OccluderFade.renderBlend(gl, program.uniform, drawModels);
    },
};
