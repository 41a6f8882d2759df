import type { BinaryReader } from '../../core/bytes/BinaryReader';
import type { GroundData, WaterData, WaterZone } from '../../core/files/ThreadMessages';
import { calcQuadNormal, normalizeAll } from '../geometry';
import { checkGridSize, copyBytes, openFile, readVersion, viewBytes } from '../openFile';
import { type AtlasGrid, atlasGrid } from './atlasGrid';
import {
    type GroundRows,
    LIGHTMAP_SIZE,
    SURFACE_STRIDE,
    TILE_COLOR,
    TILE_INDICES,
    TILE_RIGHT,
    TILE_STRIDE,
    TILE_UP,
} from './GroundRows';
import { createGroundMesh, createWaterMesh, GROUND_VERTEX_FLOATS, WATER_VERTEX_FLOATS } from './groundMesh';

const MAGIC = 'DPGN';
/** The length of one world unit in the file's units. */
const UNIT = 5;
/** The size of a texture in its atlas: 256 texels, and a border of one on each side. */
const TEXTURE_SLOT = 258;
const TEXTURE_SIZE = 256;
const LIGHTMAP_TEXELS = LIGHTMAP_SIZE * LIGHTMAP_SIZE;
const FULLY_LIT = 0xffffffff;

interface Lightmaps {
    /** The number of texels in one lightmap. */
    per_cell: number;
    count: number;
    /** The lightmaps: for each one its shadow bytes, then its colours. */
    data: Uint8Array<ArrayBuffer>;
}

const noRows = (): GroundRows => ({ count: 0, floats: new Float32Array(0), integers: new Int32Array(0) });

function readRows(r: BinaryReader, count: number, stride: number): GroundRows {
    const bytes = copyBytes(r, count * stride * 4);
    return { count, floats: new Float32Array(bytes), integers: new Int32Array(bytes) };
}

function readLightmaps(r: BinaryReader): Lightmaps {
    const count = r.readLong();
    const per_cell = r.readLong() * r.readLong() * r.readLong();
    if (count < 0) throw new Error(`GND::load() - Negative lightmap count ${count}`);
    if (count > 0 && per_cell < LIGHTMAP_TEXELS) {
        throw new Error(`GND::load() - Lightmaps of ${per_cell} texels, must be ${LIGHTMAP_TEXELS}`);
    }
    return { per_cell, count, data: viewBytes(r, count * 4 * per_cell) };
}

const readZone = (r: BinaryReader): WaterZone => ({
    level: r.readFloat(),
    type: r.readLong(),
    waveHeight: r.readFloat(),
    waveSpeed: r.readFloat(),
    wavePitch: r.readFloat(),
    animSpeed: r.readLong(),
});

const readWater = (r: BinaryReader): WaterData => ({
    level: r.readFloat() / UNIT,
    type: r.readLong(),
    waveHeight: r.readFloat() / UNIT,
    waveSpeed: r.readFloat(),
    wavePitch: r.readFloat(),
    animSpeed: r.readLong(),
    splitWidth: r.readLong(),
    splitHeight: r.readLong(),
    images: [],
});

/** The ground file: a grid of textured cells with their walls and baked light, and since version 1.8 the water. */
export class GND {
    version = 0;
    width = 0;
    height = 0;
    zoom = 0;
    /** The names of the textures, each once, in the order in which they first appear. */
    textures: string[] = [];
    /** The index in `textures` for each name in the file. */
    textureIndexes: number[] = [];
    lightmap: Lightmaps = { per_cell: 0, count: 0, data: new Uint8Array(0) };
    tiles = noRows();
    surfaces = noRows();
    water?: WaterData;

    constructor(buffer?: ArrayBuffer | Uint8Array) {
        if (buffer) this.load(buffer);
    }

    load(buffer: ArrayBuffer | Uint8Array): void {
        const r = openFile(buffer, 'GND');
        const magic = r.readBinaryString(4);
        if (magic !== MAGIC) throw new Error(`GND::load() - Invalid header "${magic}"`);

        this.version = readVersion(r);
        this.width = r.readULong();
        this.height = r.readULong();
        checkGridSize('GND', this.width, this.height);
        this.zoom = r.readFloat();
        this.readTextures(r);
        this.lightmap = readLightmaps(r);
        this.tiles = this.readTiles(r);
        this.surfaces = this.readSurfaces(r);
        if (this.version >= 1.8) this.water = readWater(r);
        if (this.water && this.version >= 1.9) {
            this.water.Zones = [];
            const count = this.water.splitWidth * this.water.splitHeight;
            for (let i = 0; i < count; i++) this.water.Zones.push(readZone(r));
        }
    }

    private readTextures(r: BinaryReader): void {
        const count = r.readULong();
        const length = r.readULong();
        if (count > 0 && length === 0) throw new Error(`GND::load() - ${count} texture names of no length`);
        const places = new Map<string, number>();
        for (let i = 0; i < count; i++) {
            const name = r.readBinaryString(length);
            const place = places.get(name) ?? places.size;
            places.set(name, place);
            this.textureIndexes.push(place);
        }
        this.textures = [...places.keys()];
    }

    /** Reads the tiles and moves their texture coordinates into the atlas of all textures. */
    private readTiles(r: BinaryReader): GroundRows {
        const tiles = readRows(r, r.readULong(), TILE_STRIDE);
        const { floats, integers } = tiles;
        const { columns, width, height } = atlasGrid(this.textures.length, TEXTURE_SLOT);
        for (let t = 0; t < floats.length; t += TILE_STRIDE) {
            const indices = integers[t + TILE_INDICES];
            const texture = this.textureIndexes[indices & 0xffff] ?? 0;
            const left = (texture % columns) * TEXTURE_SLOT + 1;
            const top = Math.floor(texture / columns) * TEXTURE_SLOT + 1;
            for (let corner = t; corner < t + 4; corner++) {
                floats[corner] = (left + floats[corner] * TEXTURE_SIZE) / width;
                floats[corner + 4] = (top + floats[corner + 4] * TEXTURE_SIZE) / height;
            }
            integers[t + TILE_INDICES] = (indices & ~0xffff) | texture;
        }
        return tiles;
    }

    private readSurfaces(r: BinaryReader): GroundRows {
        const surfaces = readRows(r, this.width * this.height, SURFACE_STRIDE);
        const { floats, integers } = surfaces;
        const tileCount = this.tiles.count;
        for (let s = 0; s < floats.length; s += SURFACE_STRIDE) {
            for (let corner = s; corner < s + 4; corner++) floats[corner] /= UNIT;
            for (let side = s + TILE_UP; side <= s + TILE_RIGHT; side++) {
                // A tile that the file doesn't hold leaves a hole, so that the map can still be entered.
                if (integers[side] >= tileCount) integers[side] = -1;
            }
        }
        return surfaces;
    }

    /** Creates everything that the page needs to draw the ground and its water. */
    compile(waterLevel: number, waveHeight: number): GroundData<string> {
        const lightmap = this.createLightmapImage();
        const tileColor = this.createTilesColorImage();
        const shadowMap = this.createShadowmapData();
        const mesh = createGroundMesh(this, this.getSmoothNormal(), this.lightmapGrid());
        const waterMesh = createWaterMesh(this, waterLevel, waveHeight);
        return {
            width: this.width,
            height: this.height,
            textures: this.textures,
            lightmap,
            lightmapSize: this.lightmap.count,
            tileColor,
            shadowMap,
            mesh,
            meshVertCount: mesh.length / GROUND_VERTEX_FLOATS,
            waterMesh,
            waterVertCount: waterMesh.length / WATER_VERTEX_FLOATS,
        };
    }

    private lightmapGrid(): AtlasGrid {
        return atlasGrid(this.lightmap.count, LIGHTMAP_SIZE);
    }

    /**
     * The unit normal at each corner of the grid, row by row with `width` + 1 corners each. It is the mean of the cells
     * around the corner, without those that have no top tile.
     */
    getSmoothNormal(): Float32Array<ArrayBuffer> {
        const { width, height } = this;
        const { floats, integers } = this.surfaces;
        const rowLength = (width + 1) * 3;
        const normals = new Float32Array(rowLength * (height + 1));
        const corners = [0, 1, 2, 3].map(() => new Float64Array(3));
        const [a, b, c, d] = corners;
        b[0] = c[0] = c[2] = d[2] = 2;
        const normal = new Float64Array(3);

        for (let y = 0, s = 0; y < height; y++) {
            for (let x = 0; x < width; x++, s += SURFACE_STRIDE) {
                if (integers[s + TILE_UP] < 0) continue;
                a[1] = floats[s];
                b[1] = floats[s + 1];
                c[1] = floats[s + 3];
                d[1] = floats[s + 2];
                calcQuadNormal(a, b, c, d, normal);
                const near = y * rowLength + x * 3;
                const far = near + rowLength;
                for (let axis = 0; axis < 3; axis++) {
                    normals[near + axis] += normal[axis];
                    normals[near + axis + 3] += normal[axis];
                    normals[far + axis] += normal[axis];
                    normals[far + axis + 3] += normal[axis];
                }
            }
        }
        normalizeAll(normals);
        return normals;
    }

    /** The atlas of all lightmaps: their colours, with the shadow as alpha. */
    createLightmapImage(): Uint8Array<ArrayBuffer> {
        const { per_cell, count, data } = this.lightmap;
        const { columns, width, height } = this.lightmapGrid();
        const source = new DataView(data.buffer, data.byteOffset, data.byteLength);
        const texels = new Uint32Array(width * height);
        // A map without lightmaps gets one black texel. It must not darken the ground.
        if (count === 0) texels[0] = 0xff000000;
        for (let k = 0; k < count; k++) {
            const shadows = k * per_cell * 4;
            const colors = shadows + per_cell;
            const start = (Math.floor(k / columns) * width + (k % columns)) * LIGHTMAP_SIZE;
            for (let i = 0; i < LIGHTMAP_TEXELS; i += 4) {
                const target = start + (i >> 3) * width + (i & 7);
                writeFourTexels(texels, target, source, shadows + i, colors + i * 3);
            }
        }
        return new Uint8Array(texels.buffer);
    }

    /** An image with one texel for each cell: the colour of its top tile. */
    createTilesColorImage(): Uint8Array<ArrayBuffer> {
        const surfaces = this.surfaces.integers;
        const tiles = this.tiles.integers;
        const texels = new Uint32Array(this.surfaces.count);
        for (let i = 0, s = TILE_UP; i < texels.length; i++, s += SURFACE_STRIDE) {
            const tile = surfaces[s];
            if (tile < 0) continue;
            // The file has blue, green, red, alpha; the image needs red, green, blue, alpha.
            const color = tiles[tile * TILE_STRIDE + TILE_COLOR];
            texels[i] = (color & 0xff00ff00) | ((color >>> 16) & 0xff) | ((color & 0xff) << 16);
        }
        return new Uint8Array(texels.buffer);
    }

    /** The shadows on the cells' top tiles, 8 × 8 texels a cell. */
    createShadowmapData(): Uint8Array<ArrayBuffer> {
        const { width, height } = this;
        const { per_cell, count, data } = this.lightmap;
        const source = new DataView(data.buffer, data.byteOffset, data.byteLength);
        // Copies four texels at a time.
        const rowLength = width * 2;
        const texels = new Uint32Array(rowLength * LIGHTMAP_SIZE * height).fill(FULLY_LIT);
        for (let i = 0, s = TILE_UP; i < this.surfaces.count; i++, s += SURFACE_STRIDE) {
            const tile = this.surfaces.integers[s];
            if (tile < 0) continue;
            const light = this.tiles.integers[tile * TILE_STRIDE + TILE_INDICES] >>> 16;
            if (light >= count) continue;
            let target = Math.floor(i / width) * LIGHTMAP_SIZE * rowLength + (i % width) * 2;
            let shadow = light * per_cell * 4;
            for (let y = 0; y < LIGHTMAP_SIZE; y++, target += rowLength, shadow += LIGHTMAP_SIZE) {
                texels[target] = source.getUint32(shadow, true);
                texels[target + 1] = source.getUint32(shadow + 4, true);
            }
        }
        return new Uint8Array(texels.buffer);
    }
}

/** Writes four texels at once. Byte by byte takes four times as long, and maps have thousands of lightmaps. */
function writeFourTexels(texels: Uint32Array, target: number, source: DataView, shadows: number, colors: number): void {
    const alpha = source.getInt32(shadows, true);
    const first = source.getInt32(colors, true);
    const second = source.getInt32(colors + 4, true);
    const third = source.getInt32(colors + 8, true);
    texels[target] = (first & 0xffffff) | (alpha << 24);
    texels[target + 1] = (first >>> 24) | ((second & 0xffff) << 8) | ((alpha << 16) & 0xff000000);
    texels[target + 2] = (second >>> 16) | ((third & 0xff) << 16) | ((alpha << 8) & 0xff000000);
    texels[target + 3] = (third >>> 8) | (alpha & 0xff000000);
}
