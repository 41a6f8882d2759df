/*
 * Draws the terrain as one mesh with three textures: an atlas of the ground pictures, the
 * lightmaps and the tile colours. The init method uploads the mesh, the lightmaps and the colours
 * at once, but the atlas starts empty and is filled as pictures arrive, so the ground can be drawn
 * before it is complete. What belongs to a map is registered in one list that free disposes, while
 * the program outlives it. The shadow map stays in main memory, where getShadowFactor looks up the
 * light for other things on the map.
 */
import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import { releaseImage } from '../../../core/files/releaseImage';
import type { GroundData, LoadedTexture } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { uploadTexture } from '../../../core/gl/uploadTexture';
import { WebGL } from '../../../core/gl/WebGL';
import { ImageLoader, type Picture } from '../../../core/images/ImageLoader';
import { atlasGrid } from '../../../Loaders/map/atlasGrid';
import { MapPreferences } from '../../../preferences/MapPreferences';
import type { MapFog, MapLight } from '../mapState';
import { uploadVertices } from '../uploadVertices';
import { worldUniforms } from '../worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './GroundRenderer.glsl';

const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aLightmapCoord: 2, aTileColorCoord: 2 };
/** The size of a texture of 256 texels with its border. The border keeps colours of neighbouring textures out. */
const SLOT_SIZE = 258;
const LIGHTMAP_SIZE = 8;
const SHADOWS_PER_CELL = 4;
/**
 * Twice the number per cell, because a ground tile covers two cells in each direction.
 */
const SHADOWS_PER_TILE = 8;
/** The values of the player's setting `smoothlight`. */
const POSTERIZED = 0;
/**
 * A setting of 1 matches neither constant, and the lightmap is then used unchanged.
 */
const GAMMA_CORRECTED = 2;

const owned = new Disposables();
/** The number of maps so far. An atlas that was started for an earlier map is ignored. */
let generation = 0;
let program: ShaderProgram | undefined;

let vertexCount = 0;
let vertexArray: WebGLVertexArrayObject | null = null;
let atlas: WebGLTexture | null = null;
let lightmap: WebGLTexture | null = null;
let tileColor: WebGLTexture | null = null;
let shadowMap: Uint8Array | undefined;
let shadowWidth = 0;

function ownTexture(gl: WebGL2RenderingContext, source: Parameters<typeof uploadTexture>[1]): WebGLTexture {
    const texture = uploadTexture(gl, source, { filter: gl.LINEAR });
    owned.add(() => gl.deleteTexture(texture));
    return texture;
}

/** Copies the textures side by side into the atlas as they arrive, each with a border. It never waits for the GPU. */
function fillAtlas(gl: WebGL2RenderingContext, target: WebGLTexture, textures: readonly LoadedTexture[]): void {
    // The grid must be computed from the same arguments as in init, or the slots would not fit the
    // atlas that was allocated there.
    const { columns } = atlasGrid(textures.length, SLOT_SIZE);
    const filled = generation;
    const { READ_FRAMEBUFFER, DRAW_FRAMEBUFFER, COLOR_BUFFER_BIT, LINEAR } = gl;
    // A blit needs a framebuffer on each side: one reads the picture, the other writes to the
    // atlas.
    const [reader, writer] = [gl.createFramebuffer(), gl.createFramebuffer()];
    owned.add(() => {
        for (const frame of [reader, writer]) gl.deleteFramebuffer(frame);
    });
    const bind = (point: GLenum, frame: WebGLFramebuffer, texture: WebGLTexture) => {
        gl.bindFramebuffer(point, frame);
        gl.framebufferTexture2D(point, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
    };
    const copy = (picture: Picture, left: number, top: number) => {
        const { width, height } = picture;
        const source = uploadTexture(gl, picture, { filter: LINEAR });
        bind(READ_FRAMEBUFFER, reader, source);
        bind(DRAW_FRAMEBUFFER, writer, target);
        // The first pass stretches the picture over all 258 texels of the slot, and the second
        // draws it again over the inner 256, from 1 to 257. What remains of the first pass is a
        // ring one texel wide with the picture's edge colours.
        for (const near of [0, 1]) {
            const far = SLOT_SIZE - near;
            const slot = [left + near, top + near, left + far, top + far] as const;
            gl.blitFramebuffer(0, 0, width, height, ...slot, COLOR_BUFFER_BIT, LINEAR);
        }
        // Later drawing has to go to the canvas again and not into the atlas.
        gl.bindFramebuffer(gl.FRAMEBUFFER, null);
        gl.deleteTexture(source);
    };
    textures.forEach((texture, slot) => {
        ImageLoader.loadTexture(texture, (picture) => {
            // A picture that failed to load leaves its slot empty, and the shader discards those
            // texels.
            if (picture && filled === generation) {
                // Slots are filled row by row. With 4 columns, slot 6 starts at (516, 258).
                copy(picture, (slot % columns) * SLOT_SIZE, Math.floor(slot / columns) * SLOT_SIZE);
            }
            // Runs in each case, also for a failed picture or one of an earlier map, since nothing
            // else here releases it.
            releaseImage(texture);
        });
    });
}

function bindTexture(gl: WebGL2RenderingContext, unit: number, texture: WebGLTexture | null): void {
    gl.activeTexture(gl.TEXTURE0 + unit);
    gl.bindTexture(gl.TEXTURE_2D, texture);
}

/**
 * Compiles the program on first use and returns the same one afterwards. It can be called ahead of
 * a map, and init calls it too.
 */
function prepare(gl: WebGL2RenderingContext): ShaderProgram {
    // After a loss of the context, the old program is invalid.
    if (!program || !gl.isProgram(program)) program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    return program;
}

/** Draws the terrain of the current map. */
export const GroundRenderer = {
    prepare,

    init(gl: WebGL2RenderingContext, ground: GroundData): void {
        GroundRenderer.free(gl);
        vertexCount = ground.meshVertCount;
        shadowMap = ground.shadowMap;
        shadowWidth = ground.width * SHADOWS_PER_TILE;
        vertexArray = uploadVertices(gl, prepare(gl), ground.mesh, LAYOUT, owned);
        lightmap = ownTexture(gl, { ...atlasGrid(ground.lightmapSize, LIGHTMAP_SIZE), data: ground.lightmap });
        tileColor = ownTexture(gl, { width: ground.width, height: ground.height, data: ground.tileColor });
        // Null data only allocates the atlas; fillAtlas copies the pictures into it.
        atlas = ownTexture(gl, { ...atlasGrid(ground.textures.length, SLOT_SIZE), data: null });
        fillAtlas(gl, atlas, ground.textures);
    },

    /** Frees the map's ground. The program stays for the next map. */
    free(_gl: WebGL2RenderingContext): void {
        generation++;
        owned.dispose();
        // With a count of 0, render returns early, although the program still exists.
        vertexCount = 0;
        vertexArray = atlas = lightmap = tileColor = null;
        shadowMap = undefined;
    },

    render(
        gl: WebGL2RenderingContext,
        modelView: ReadonlyMat4,
        projection: ReadonlyMat4,
        _normalMat: ReadonlyMat3,
        fog: MapFog,
        light: MapLight,
    ): void {
        if (!program || vertexCount === 0) return;
        const { uniform } = program;
        gl.useProgram(program);
        worldUniforms.sendView(gl, program, modelView, projection);
        worldUniforms.sendLight(gl, program, light);
        worldUniforms.sendFog(gl, program, fog);
        gl.uniform1i(uniform.uLightMapUse, MapPreferences.lightmap ? 1 : 0);
        gl.uniform1i(uniform.uPosterize, MapPreferences.smoothlight === POSTERIZED ? 1 : 0);
        gl.uniform1i(uniform.uGammaCorrection, MapPreferences.smoothlight === GAMMA_CORRECTED ? 1 : 0);
        gl.uniform1i(uniform.uDiffuse, 0);
        gl.uniform1i(uniform.uLightmap, 1);
        gl.uniform1i(uniform.uTileColor, 2);
        // The units match the sampler numbers set above. Going downwards leaves unit 0 active.
        bindTexture(gl, 2, tileColor);
        bindTexture(gl, 1, lightmap);
        bindTexture(gl, 0, atlas);
        gl.bindVertexArray(vertexArray);
        gl.drawArrays(gl.TRIANGLES, 0, vertexCount);
        gl.bindVertexArray(null);
    },

    /** The light on things at a position in cells: 1 in full light, 0 in black shadow. */
    getShadowFactor(x: number, y: number): number {
        // Whole numbers are the middles of cells, so half a cell is added before counting shadow
        // values, four to a cell. For x = 3.5 this gives column 16.
        const column = Math.floor((x + 0.5) * SHADOWS_PER_CELL);
        const row = Math.floor((y + 0.5) * SHADOWS_PER_CELL);
        // The column must be checked, because one outside would read from a neighbouring row. The
        // negated form also catches NaN.
        if (!shadowMap || !(column >= 0 && column < shadowWidth && row >= 0)) return 1;
        // A row below the map reads past the end of the array, which gives undefined and so counts
        // as full light.
        return (shadowMap[column + row * shadowWidth] ?? 255) / 255;
    },
};
