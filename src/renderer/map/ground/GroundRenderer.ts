import type { ReadonlyMat3, ReadonlyMat4 } from 'gl-matrix';
import { Disposables } from '../../../core/Disposables';
import { revokeAddress } from '../../../core/files/revokeAddress';
import type { GroundData, LoadedTexture } from '../../../core/files/ThreadMessages';
import type { ShaderProgram } from '../../../core/gl/ShaderProgram';
import { uploadTexture } from '../../../core/gl/uploadTexture';
import { WebGL } from '../../../core/gl/WebGL';
import { ImageLoader } from '../../../core/images/ImageLoader';
import { atlasGrid } from '../../../Loaders/map/atlasGrid';
import { MapPreferences } from '../../../preferences/MapPreferences';
import type { MapFog, MapLight } from '../mapState';
import { uploadVertices } from '../uploadVertices';
import { worldUniforms } from '../worldUniforms';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './GroundRenderer.glsl';

const LAYOUT = { aPosition: 3, aVertexNormal: 3, aTextureCoord: 2, aLightmapCoord: 2, aTileColorCoord: 2 };
/** A texture of 256 texels with a border, which keeps its neighbours from shining through. */
const SLOT_SIZE = 258;
const TEXTURE_SIZE = 256;
const LIGHTMAP_SIZE = 8;
const SHADOWS_PER_CELL = 4;
const SHADOWS_PER_TILE = 8;
/** Values of the preference `smoothlight`. */
const POSTERIZED = 0;
const GAMMA_CORRECTED = 2;

const owned = new Disposables();
/** Counts the maps, so that an atlas that comes too late is recognised. */
let generation = 0;
let program: ShaderProgram | undefined;
let surface: HTMLCanvasElement | undefined;

let vertexCount = 0;
let vertexArray: WebGLVertexArrayObject | null = null;
let atlas: WebGLTexture | null = null;
let lightmap: WebGLTexture | null = null;
let tileColor: WebGLTexture | null = null;
let shadowMap: Uint8Array | undefined;
let shadowWidth = 0;

/** The empty drawing surface that all atlases share. */
function clearSurface(width: number, height: number): CanvasRenderingContext2D {
    surface ??= document.createElement('canvas');
    if (surface.width !== width) surface.width = width;
    if (surface.height !== height) surface.height = height;
    const context = surface.getContext('2d');
    if (!context) throw new Error('GroundRenderer::init() - No 2D canvas context');
    context.clearRect(0, 0, width, height);
    return context;
}

/** Draws the textures side by side as they arrive, and hands over the picture when all have ended. */
function buildAtlas(textures: readonly LoadedTexture[], onBuilt: (atlas: HTMLCanvasElement) => void): void {
    const { columns, width, height } = atlasGrid(textures.length, SLOT_SIZE);
    const context = clearSurface(width, height);
    const built = generation;
    let waiting = textures.length;
    textures.forEach((texture, slot) => {
        ImageLoader.load(texture, function (isLoaded) {
            revokeAddress(texture);
            if (built !== generation) return;
            if (isLoaded) {
                const left = (slot % columns) * SLOT_SIZE;
                const top = Math.floor(slot / columns) * SLOT_SIZE;
                context.drawImage(this, left, top, SLOT_SIZE, SLOT_SIZE);
                context.drawImage(this, left + 1, top + 1, TEXTURE_SIZE, TEXTURE_SIZE);
            }
            if (--waiting === 0) onBuilt(context.canvas);
        });
    });
}

function ownTexture(gl: WebGL2RenderingContext, source: Parameters<typeof uploadTexture>[1]): WebGLTexture {
    const texture = uploadTexture(gl, source, { filter: gl.LINEAR });
    owned.add(() => gl.deleteTexture(texture));
    return texture;
}

function bindTexture(gl: WebGL2RenderingContext, unit: number, texture: WebGLTexture | null): void {
    gl.activeTexture(gl.TEXTURE0 + unit);
    gl.bindTexture(gl.TEXTURE_2D, texture);
}

function prepare(gl: WebGL2RenderingContext): ShaderProgram {
    // A program of a lost context is none any more.
    if (!program || !gl.isProgram(program)) program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    return program;
}

/** The terrain of the current map. */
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
        buildAtlas(ground.textures, (picture) => {
            atlas = ownTexture(gl, picture);
        });
    },

    /** The program and the drawing surface stay for the next map. */
    free(_gl: WebGL2RenderingContext): void {
        generation++;
        owned.dispose();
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
        bindTexture(gl, 2, tileColor);
        bindTexture(gl, 1, lightmap);
        bindTexture(gl, 0, atlas);
        gl.bindVertexArray(vertexArray);
        gl.drawArrays(gl.TRIANGLES, 0, vertexCount);
        gl.bindVertexArray(null);
    },

    /** How bright the ground leaves what stands at a position in cells: 1 in full light, 0 in black shadow. */
    getShadowFactor(x: number, y: number): number {
        const column = Math.floor((x + 0.5) * SHADOWS_PER_CELL);
        const row = Math.floor((y + 0.5) * SHADOWS_PER_CELL);
        if (!shadowMap || !(column >= 0 && column < shadowWidth && row >= 0)) return 1;
        return (shadowMap[column + row * shadowWidth] ?? 255) / 255;
    },
};
