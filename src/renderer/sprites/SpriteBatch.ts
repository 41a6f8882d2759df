import type { ReadonlyMat4 } from 'gl-matrix';
import type { ShaderProgram } from '../../core/gl/ShaderProgram';
import { WebGL } from '../../core/gl/WebGL';
import type { AtlasEntry, CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { type BatchRun, FLOATS_PER_INSTANCE, InstanceList } from './InstanceList';
import { SpriteAtlas } from './SpriteAtlas';
import { FRAGMENT_SHADER, VERTEX_SHADER } from './SpriteBatch.glsl';
import { PIXELS_PER_SIZE } from './SpriteProgram';
import { SpriteQuad } from './SpriteQuad';
import { SpriteRenderer } from './SpriteRenderer';
import { type Fog, SpriteView } from './SpriteView';

/** The indexes of the two lists of sprites. Shadows are drawn before everything else. */
const SHADOW = 0;
const MAIN = 1;

const SOURCE_OWN = 0;
const SOURCE_INDEX = 1;
const SOURCE_RGBA = 2;

/** Special values instead of a row in the texture of palettes: no palette, or one with its own texture. */
const PALETTE_NONE = -1;
const PALETTE_OWN = -2;

const FLOAT_BYTES = 4;
const INSTANCE_BYTES = FLOATS_PER_INSTANCE * FLOAT_BYTES;
/** The attributes of a sprite. Each has four floats, but the last one has three. */
const INSTANCE_ATTRIBUTES = ['aPositionZIndex', 'aOffsetSize', 'aColor', 'aUV', 'aAngleDepthShadowCap', 'aSource'];

/** The GL state for drawing sprites. */
export interface BatchState {
    depthTest: boolean;
    depthMask: boolean;
    /** True for additive blending, false for normal blending, undefined to leave it as it is. */
    blendOne: boolean | undefined;
}

interface Resources {
    readonly gl: WebGL2RenderingContext;
    readonly program: ShaderProgram;
    readonly vertexArray: WebGLVertexArrayObject;
    readonly instances: WebGLBuffer;
}

const lists = [new InstanceList(), new InstanceList()];
const view = new SpriteView();
/** The GL state that the batch has set; undefined where it isn't known. */
const applied: Record<keyof BatchState, boolean | undefined> = {
    depthTest: undefined,
    depthMask: undefined,
    blendOne: undefined,
};
let resources: Resources | undefined;
let isOpen = false;

function createResources(gl: WebGL2RenderingContext): Resources {
    const program = WebGL.createShaderProgram(gl, VERTEX_SHADER, FRAGMENT_SHADER);
    const vertexArray = gl.createVertexArray();
    gl.bindVertexArray(vertexArray);
    new SpriteQuad(gl).bind(program);
    for (const name of INSTANCE_ATTRIBUTES) {
        gl.enableVertexAttribArray(program.attribute[name]);
        gl.vertexAttribDivisor(program.attribute[name], 1);
    }
    gl.bindVertexArray(null);
    return { gl, program, vertexArray, instances: gl.createBuffer() };
}

function applyState(gl: WebGL2RenderingContext, state: Readonly<BatchState>): void {
    if (state.depthTest !== applied.depthTest) {
        applied.depthTest = state.depthTest;
        if (state.depthTest) {
            gl.enable(gl.DEPTH_TEST);
        } else {
            gl.disable(gl.DEPTH_TEST);
        }
    }
    if (state.depthMask !== applied.depthMask) {
        applied.depthMask = state.depthMask;
        gl.depthMask(state.depthMask);
    }
    if (state.blendOne !== undefined && state.blendOne !== applied.blendOne) {
        applied.blendOne = state.blendOne;
        gl.blendFunc(gl.SRC_ALPHA, state.blendOne ? gl.ONE : gl.ONE_MINUS_SRC_ALPHA);
    }
}

/** Uploads the data of all sprites, shadows first. */
function uploadInstances({ gl, instances }: Resources): void {
    const [shadows, main] = lists;
    gl.bindBuffer(gl.ARRAY_BUFFER, instances);
    gl.bufferData(gl.ARRAY_BUFFER, (shadows.count + main.count) * INSTANCE_BYTES, gl.STREAM_DRAW);
    if (shadows.count > 0) {
        gl.bufferSubData(gl.ARRAY_BUFFER, 0, shadows.data, 0, shadows.count * FLOATS_PER_INSTANCE);
    }
    if (main.count > 0) {
        const start = shadows.count * INSTANCE_BYTES;
        gl.bufferSubData(gl.ARRAY_BUFFER, start, main.data, 0, main.count * FLOATS_PER_INSTANCE);
    }
}

function bindProgram({ gl, program, vertexArray }: Resources): void {
    const { uniform } = program;
    const { index, rgba, palettes, indexSize } = SpriteAtlas.textures;
    gl.useProgram(program);
    gl.bindVertexArray(vertexArray);
    view.send(gl, program);
    gl.uniform1i(uniform.uDiffuse, 0);
    gl.uniform1i(uniform.uPalette, 1);
    gl.uniform1i(uniform.uIndexAtlas, SpriteAtlas.UNIT_INDEX);
    gl.uniform1i(uniform.uRgbaAtlas, SpriteAtlas.UNIT_RGBA);
    gl.uniform1i(uniform.uPalettes, SpriteAtlas.UNIT_PALETTES);
    gl.uniform2f(uniform.uAtlasSize, indexSize, indexSize);
    gl.activeTexture(gl.TEXTURE0 + SpriteAtlas.UNIT_INDEX);
    gl.bindTexture(gl.TEXTURE_2D_ARRAY, index);
    gl.activeTexture(gl.TEXTURE0 + SpriteAtlas.UNIT_RGBA);
    gl.bindTexture(gl.TEXTURE_2D_ARRAY, rgba);
    gl.activeTexture(gl.TEXTURE0 + SpriteAtlas.UNIT_PALETTES);
    gl.bindTexture(gl.TEXTURE_2D, palettes);
    // Other code may have bound the current drawing target to these units. WebGL would then refuse to draw.
    gl.activeTexture(gl.TEXTURE1);
    gl.bindTexture(gl.TEXTURE_2D, palettes);
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, palettes);
}

/** Binds the textures of a run, if they differ from those of the previous run. */
function bindOwnTextures({ gl, program }: Resources, run: BatchRun, previous: BatchRun | undefined): void {
    if (run.palette && run.palette !== previous?.palette) {
        gl.activeTexture(gl.TEXTURE1);
        gl.bindTexture(gl.TEXTURE_2D, run.palette);
        gl.activeTexture(gl.TEXTURE0);
    }
    if (run.texture && run.palette) {
        gl.uniform2f(program.uniform.uTextSize, run.textSizeX, run.textSizeY);
    }
    if (run.texture && run.texture !== previous?.texture) {
        gl.bindTexture(gl.TEXTURE_2D, run.texture);
    }
}

function drawRun({ gl, program }: Resources, run: BatchRun, firstInstance: number): void {
    const start = (firstInstance + run.start) * INSTANCE_BYTES;
    for (let i = 0; i < INSTANCE_ATTRIBUTES.length; i++) {
        const location = program.attribute[INSTANCE_ATTRIBUTES[i]];
        const floats = i === INSTANCE_ATTRIBUTES.length - 1 ? 3 : 4;
        gl.vertexAttribPointer(location, floats, gl.FLOAT, false, INSTANCE_BYTES, start + i * 4 * FLOAT_BYTES);
    }
    gl.drawArraysInstanced(gl.TRIANGLE_STRIP, 0, SpriteQuad.CORNER_COUNT, run.count);
}

function drawRuns(current: Resources): number {
    const { gl, program } = current;
    let draws = 0;
    let firstInstance = 0;
    let previous: BatchRun | undefined;
    for (const list of lists) {
        for (let i = 0; i < list.runCount; i++) {
            const run = list.runs[i];
            applyState(gl, run);
            if (run.noCorrection !== previous?.noCorrection) {
                gl.uniform1i(program.uniform.uDepthCorrection, run.noCorrection ? 0 : 1);
            }
            bindOwnTextures(current, run, previous);
            drawRun(current, run, firstInstance);
            previous = run;
            draws++;
        }
        firstInstance += list.count;
    }
    return draws;
}

/**
 * Writes where and how the next sprite is drawn, as set in `SpriteRenderer`, into the batch's data. `writeSource` adds
 * where its picture lies in the atlas.
 */
function writeInstance(data: Float32Array, at: number): void {
    const { position, offset, size, color, xSize, ySize } = SpriteRenderer;
    data[at] = position[0];
    data[at + 1] = position[1];
    data[at + 2] = position[2];
    data[at + 3] = SpriteRenderer.zIndex;
    data[at + 4] = (offset[0] / PIXELS_PER_SIZE) * xSize;
    data[at + 5] = (offset[1] / PIXELS_PER_SIZE) * ySize - 0.5;
    data[at + 6] = (size[0] / PIXELS_PER_SIZE) * xSize;
    data[at + 7] = (size[1] / PIXELS_PER_SIZE) * ySize;
    data[at + 8] = color[0];
    data[at + 9] = color[1];
    data[at + 10] = color[2];
    data[at + 11] = color[3];
    data[at + 16] = SpriteRenderer.angle;
    data[at + 17] = SpriteRenderer.depth;
    data[at + 18] = SpriteRenderer.shadow;
    data[at + 19] = SpriteRenderer.ignoreDepthMinCap ? 1 : 0;
}

function writeSource(data: Float32Array, at: number, entry: AtlasEntry | undefined, palette: number): void {
    data[at + 12] = entry ? entry.u0 : 0;
    data[at + 13] = entry ? entry.v0 : 0;
    data[at + 14] = entry ? entry.u1 : 1;
    data[at + 15] = entry ? entry.v1 : 1;
    data[at + 20] = entry ? (entry.rgba ? SOURCE_RGBA : SOURCE_INDEX) : SOURCE_OWN;
    data[at + 21] = entry ? entry.layer : 0;
    data[at + 22] = palette;
}

/** Collects the sprites of a frame and draws them with few calls. */
export const SpriteBatch = {
    SHADOW,
    MAIN,
    SOURCE_OWN,
    SOURCE_INDEX,
    SOURCE_RGBA,
    PALETTE_NONE,
    PALETTE_OWN,

    enabled: true,
    /** Where to write the sprite that `record` has just added, as an index of floats. */
    offset: 0,

    get active(): boolean {
        return isOpen;
    },

    /** The camera and fog for the sprites. Drawing single sprites uses the same. */
    view,

    setFrame(modelView: ReadonlyMat4, projection: ReadonlyMat4, fog: Fog, zoom: number): void {
        view.set(modelView, projection, fog, zoom);
    },

    open(gl: WebGL2RenderingContext, state: Readonly<BatchState>): boolean {
        if (!SpriteBatch.enabled || isOpen || typeof gl.drawArraysInstanced !== 'function') {
            return false;
        }
        if (resources?.gl !== gl) {
            resources = createResources(gl);
        }
        SpriteAtlas.init(gl);
        SpriteAtlas.recyclePalettes();
        applied.depthTest = state.depthTest;
        applied.depthMask = state.depthMask;
        applied.blendOne = undefined;
        isOpen = true;
        return true;
    },

    /** Forgets the GL state, because other code may have changed it. */
    invalidate(): void {
        applied.depthTest = applied.depthMask = applied.blendOne = undefined;
    },

    /** Draws all waiting sprites, and then sets this GL state. */
    close(state: Readonly<BatchState>): void {
        if (isOpen) {
            SpriteBatch.flush(state);
            isOpen = false;
        }
    },

    atlasFor(sprite: CompiledSprite, frame: CompiledFrame): AtlasEntry | undefined {
        return SpriteAtlas.frame(sprite, frame);
    },

    paletteRow(key: WebGLTexture, bytes: Uint8Array | null): number {
        return SpriteAtlas.paletteRow(key, bytes);
    },

    /** Forgets all GL objects, which were lost with the context. They are created again at the next use. */
    contextRestored(): void {
        resources = undefined;
        isOpen = false;
        for (const list of lists) {
            list.clear();
        }
        SpriteAtlas.contextRestored();
        SpriteRenderer.contextRestored();
    },

    /** Makes room for a sprite. The caller writes it into the returned array at `offset`. */
    record(
        list: number,
        texture: WebGLTexture | null,
        palette: WebGLTexture | null,
        textSizeX: number,
        textSizeY: number,
        blendOne: boolean | undefined,
        depthTest: boolean,
        depthMask: boolean,
        noCorrection: boolean,
    ): Float32Array {
        const target = lists[list];
        let run = target.runs[target.runCount - 1];
        if (
            target.runCount === 0 ||
            run.texture !== texture ||
            run.palette !== palette ||
            (texture && palette && (run.textSizeX !== textSizeX || run.textSizeY !== textSizeY)) ||
            run.blendOne !== blendOne ||
            run.depthTest !== depthTest ||
            run.depthMask !== depthMask ||
            run.noCorrection !== noCorrection
        ) {
            run = target.startRun();
            run.texture = texture;
            run.palette = palette;
            run.textSizeX = textSizeX;
            run.textSizeY = textSizeY;
            run.blendOne = blendOne;
            run.depthTest = depthTest;
            run.depthMask = depthMask;
            run.noCorrection = noCorrection;
        }
        run.count++;
        SpriteBatch.offset = target.reserve();
        return target.data;
    },

    /** Adds the current sprite of `SpriteRenderer`. It is drawn from the atlas if it has a place there. */
    recordInstance({ blendOne, depthTest, depthMask }: Readonly<BatchState>): void {
        const { image } = SpriteRenderer;
        const { frame, spr } = image;
        const isIndexed = image.palette !== null;
        const place = frame && spr && frame.texture === image.texture ? SpriteBatch.atlasFor(spr, frame) : undefined;
        const entry = place?.rgba === !isIndexed ? place : undefined;
        const row = entry && image.palette ? SpriteBatch.paletteRow(image.palette, SpriteRenderer.palette) : -1;
        const data = SpriteBatch.record(
            SpriteRenderer.shadowQueue ? SHADOW : MAIN,
            entry ? null : image.texture,
            row >= 0 ? null : image.palette,
            image.size[0],
            image.size[1],
            blendOne,
            depthTest,
            depthMask,
            SpriteRenderer.disableDepthCorrection,
        );
        const ownPalette = isIndexed ? PALETTE_OWN : PALETTE_NONE;
        writeInstance(data, SpriteBatch.offset);
        writeSource(data, SpriteBatch.offset, entry, row >= 0 ? row : ownPalette);
        image.frame = image.spr = null;
        SpriteRenderer.zIndex++;
    },

    /** Draws all waiting sprites, and then sets this GL state. Returns the number of draw calls. */
    flush(state: Readonly<BatchState>): number {
        if (!isOpen || !resources || lists[SHADOW].count + lists[MAIN].count === 0) {
            return 0;
        }
        const { gl } = resources;
        uploadInstances(resources);
        bindProgram(resources);
        const draws = drawRuns(resources);
        gl.bindVertexArray(null);
        lists[SHADOW].clear();
        lists[MAIN].clear();
        applyState(gl, state);
        return draws;
    },
};
