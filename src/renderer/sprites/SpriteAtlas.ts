import { resetUnpacking, uploadTexture } from '../../core/gl/uploadTexture';
import type { AtlasEntry, CompiledFrame, CompiledSprite } from '../../Loaders/sprites/SPR';
import { AtlasTextureArray, type Placement } from './AtlasTextureArray';

const PALETTE_ROWS = 512;
const PALETTE_BYTES = 1024;
/** The texture units of the three shared textures while sprites are drawn together. */
const UNIT_INDEX = 5;
const UNIT_RGBA = 6;
const UNIT_PALETTES = 7;

const INDEX_SIZE = 2048;
const RGBA_SIZE = 1024;
const MAX_LAYERS = 16;

interface AtlasTextures {
    index: WebGLTexture | null;
    rgba: WebGLTexture | null;
    palettes: WebGLTexture | null;
    indexSize: number;
}

let context: WebGL2RenderingContext | undefined;
/** The number of the current set of textures. Sprites from an earlier set are packed again. */
let generation = 0;
let indexArray: AtlasTextureArray | undefined;
let rgbaArray: AtlasTextureArray | undefined;
let rowOfPalette = new WeakMap<WebGLTexture, number>();
let nextRow = 0;
const textures: AtlasTextures = { index: null, rgba: null, palettes: null, indexSize: 0 };

/** Uploads frames that lie side by side in one step. */
function uploadRuns(array: AtlasTextureArray, placements: readonly Placement[]): void {
    let start = 0;
    for (let end = 1; end <= placements.length; end++) {
        const { layer, y } = placements[start];
        if (end === placements.length || placements[end].layer !== layer || placements[end].y !== y) {
            array.upload(placements.slice(start, end));
            start = end;
        }
    }
}

function toAtlasEntry({ rgba, size }: AtlasTextureArray, { frame, layer, x, y }: Placement): AtlasEntry {
    return {
        rgba,
        layer,
        u0: (x + 1) / size,
        v0: (y + 1) / size,
        u1: (x + 1 + frame.width) / size,
        v1: (y + 1 + frame.height) / size,
    };
}

/** Packs the frames that fit, tallest first. All others are drawn from their own textures. */
function packFrames(array: AtlasTextureArray, frames: CompiledFrame[], layers: Set<number>): Placement[] {
    const placements: Placement[] = [];
    const sorted = frames
        .filter(({ data, width, height }) => data && width > 0 && height > 0)
        .sort((a, b) => b.height - a.height || b.width - a.width);
    for (const frame of sorted) {
        const place = array.place(frame.width + 2, frame.height + 2, layers);
        if (place) {
            const placement = { frame, ...place };
            frame._atlas = toAtlasEntry(array, placement);
            placements.push(placement);
        }
    }
    uploadRuns(array, placements);
    return placements;
}

function packSpriteIntoAtlas(sprite: CompiledSprite): void {
    const packedIn = generation;
    sprite._atlasGeneration = packedIn;
    const packed = [indexArray, rgbaArray].flatMap((array) => {
        if (!array) {
            return [];
        }
        const frames = sprite.frames.filter(({ type }) => (type === 1) === array.rgba);
        for (const frame of frames) {
            frame._atlas = undefined;
        }
        const layers = new Set<number>();
        return [{ array, layers, placements: packFrames(array, frames, layers) }];
    });

    sprite._atlasRelease = () => {
        sprite._atlasRelease = undefined;
        sprite._atlasGeneration = 0;
        if (packedIn !== generation) {
            return;
        }
        for (const { array, layers, placements } of packed) {
            array.release(layers);
            for (const { frame } of placements) {
                frame._atlas = undefined;
            }
        }
    };
}

/**
 * Textures that all sprites share, so that many can be drawn in one call: two arrays of frames and one texture of
 * palettes.
 */
export const SpriteAtlas = {
    PALETTE_ROWS,
    UNIT_INDEX,
    UNIT_RGBA,
    UNIT_PALETTES,

    init(gl: WebGL2RenderingContext): void {
        if (gl === context) {
            return;
        }
        indexArray?.destroy();
        rgbaArray?.destroy();
        context?.deleteTexture(textures.palettes);

        context = gl;
        generation++;
        indexArray = new AtlasTextureArray(gl, false, INDEX_SIZE, 2, MAX_LAYERS);
        rgbaArray = new AtlasTextureArray(gl, true, RGBA_SIZE, 1, MAX_LAYERS);
        const data = new Uint8Array(PALETTE_ROWS * PALETTE_BYTES);
        textures.palettes = uploadTexture(gl, { width: 256, height: PALETTE_ROWS, data }, { filter: gl.NEAREST });
        rowOfPalette = new WeakMap();
        nextRow = 0;
    },

    /** Forgets the textures, which were lost with the context. The next `init` creates new ones. */
    contextRestored(): void {
        context = indexArray = rgbaArray = undefined;
        textures.palettes = null;
    },

    /** The three textures. This is always the same object. */
    get textures(): Readonly<AtlasTextures> {
        rgbaArray?.updateFilter();
        textures.index = indexArray?.texture ?? null;
        textures.rgba = rgbaArray?.texture ?? null;
        textures.indexSize = indexArray?.size ?? 0;
        return textures;
    },

    /** The place of a frame. The first call for a frame packs its whole sprite. */
    frame(sprite: CompiledSprite, frame: CompiledFrame): AtlasEntry | undefined {
        if (sprite._atlasGeneration !== generation) {
            packSpriteIntoAtlas(sprite);
        }
        return frame._atlas;
    },

    /** The row of a palette in the shared texture, or -1 without a palette or when there is no room. */
    paletteRow(key: WebGLTexture, bytes: Uint8Array | null): number {
        const known = rowOfPalette.get(key);
        if (known !== undefined) {
            return known;
        }
        if (!context || nextRow === PALETTE_ROWS || !bytes || bytes.length < PALETTE_BYTES) {
            return -1;
        }
        const gl = context;
        const row = nextRow++;
        gl.activeTexture(gl.TEXTURE0 + UNIT_PALETTES);
        gl.bindTexture(gl.TEXTURE_2D, textures.palettes);
        resetUnpacking(gl);
        gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, row, 256, 1, gl.RGBA, gl.UNSIGNED_BYTE, bytes);
        gl.activeTexture(gl.TEXTURE0);
        rowOfPalette.set(key, row);
        return row;
    },

    /** Clears the rows if all are taken. Palettes are then added again when they are used. */
    recyclePalettes(): void {
        if (nextRow === PALETTE_ROWS) {
            rowOfPalette = new WeakMap();
            nextRow = 0;
        }
    },
};
