import type { AtlasGrid } from './atlasGrid';
import {
    type GroundRows,
    LIGHTMAP_SIZE,
    SURFACE_STRIDE,
    TILE_FRONT,
    TILE_INDICES,
    TILE_RIGHT,
    TILE_STRIDE,
    TILE_UP,
} from './GroundRows';

/**
 * Floats in one ground vertex: position, normal, then coordinates in the texture atlas, the lightmap atlas and the tile
 * colours.
 */
export const GROUND_VERTEX_FLOATS = 12;
/** Floats in one water vertex: position and texture coordinates. */
export const WATER_VERTEX_FLOATS = 5;
const QUAD_VERTICES = 6;
const LIGHTMAP_INNER = LIGHTMAP_SIZE - 2;

// The corners of a quad's two triangles. Corners 0 and 1 lie on the near side, 2 and 3 on the far side.
const TOP_CORNERS = [0, 1, 3, 3, 2, 0];
const FRONT_CORNERS = [2, 1, 3, 2, 1, 0];
const RIGHT_CORNERS = [1, 0, 3, 3, 2, 0];

/** The number of cells that one copy of the water texture covers. */
const WATER_REPEAT = 5;

interface GroundGrid {
    readonly width: number;
    readonly height: number;
    readonly tiles: GroundRows;
    readonly surfaces: GroundRows;
}

function countQuads({ width, height, surfaces: { integers } }: GroundGrid): number {
    let quads = 0;
    for (let y = 0, s = 0; y < height; y++) {
        for (let x = 0; x < width; x++, s += SURFACE_STRIDE) {
            if (integers[s + TILE_UP] >= 0) quads++;
            if (integers[s + TILE_FRONT] >= 0 && y + 1 < height) quads++;
            if (integers[s + TILE_RIGHT] >= 0 && x + 1 < width) quads++;
        }
    }
    return quads;
}

/** Fills in the texture and lightmap coordinates of a quad. */
function setCoordinates(
    mesh: Float32Array,
    start: number,
    corners: readonly number[],
    { floats, integers }: GroundRows,
    tile: number,
    lightmaps: AtlasGrid,
): void {
    const t = tile * TILE_STRIDE;
    const lightmap = integers[t + TILE_INDICES] >>> 16;
    // The outermost texels of a lightmap are left out, because colours from its neighbours in the atlas would mix in.
    const left = (lightmap % lightmaps.columns) * LIGHTMAP_SIZE + 1;
    const top = Math.floor(lightmap / lightmaps.columns) * LIGHTMAP_SIZE + 1;
    for (let vertex = 0, at = start; vertex < QUAD_VERTICES; vertex++, at += GROUND_VERTEX_FLOATS) {
        const corner = corners[vertex];
        mesh[at + 6] = floats[t + corner];
        mesh[at + 7] = floats[t + corner + 4];
        mesh[at + 8] = (left + (corner & 1) * LIGHTMAP_INNER) / lightmaps.width;
        mesh[at + 9] = (top + (corner >> 1) * LIGHTMAP_INNER) / lightmaps.height;
    }
}

function setTop(
    mesh: Float32Array,
    start: number,
    { width, height, surfaces }: GroundGrid,
    normals: Float32Array,
    x: number,
    y: number,
): void {
    const s = (y * width + x) * SURFACE_STRIDE;
    for (let vertex = 0, at = start; vertex < QUAD_VERTICES; vertex++, at += GROUND_VERTEX_FLOATS) {
        const corner = TOP_CORNERS[vertex];
        const column = x + (corner & 1);
        const row = y + (corner >> 1);
        const normal = (row * (width + 1) + column) * 3;
        mesh[at] = column * 2;
        mesh[at + 1] = surfaces.floats[s + corner];
        mesh[at + 2] = row * 2;
        mesh[at + 3] = normals[normal];
        mesh[at + 4] = normals[normal + 1];
        mesh[at + 5] = normals[normal + 2];
        mesh[at + 10] = (column + 0.5) / width;
        mesh[at + 11] = (row + 0.5) / height;
    }
}

/** Adds a wall towards the next row, which faces along z. */
function setFront(mesh: Float32Array, start: number, { width, surfaces }: GroundGrid, x: number, y: number): void {
    const s = (y * width + x) * SURFACE_STRIDE;
    const next = s + width * SURFACE_STRIDE;
    // Corners 0 and 1 stand on the edge of this cell, 2 and 3 on that of the next cell.
    const heights = [s + 2, s + 3, next, next + 1];
    for (let vertex = 0, at = start; vertex < QUAD_VERTICES; vertex++, at += GROUND_VERTEX_FLOATS) {
        const corner = FRONT_CORNERS[vertex];
        mesh[at] = 2 * (x + (corner & 1));
        mesh[at + 1] = surfaces.floats[heights[corner]];
        mesh[at + 2] = 2 * (y + 1);
        mesh[at + 5] = 1;
    }
}

/** Adds a wall towards the next column, which faces along x. */
function setRight(mesh: Float32Array, start: number, { width, surfaces }: GroundGrid, x: number, y: number): void {
    const s = (y * width + x) * SURFACE_STRIDE;
    const next = s + SURFACE_STRIDE;
    const heights = [s + 3, s + 1, next + 2, next];
    for (let vertex = 0, at = start; vertex < QUAD_VERTICES; vertex++, at += GROUND_VERTEX_FLOATS) {
        const corner = RIGHT_CORNERS[vertex];
        mesh[at] = 2 * (x + 1);
        mesh[at + 1] = surfaces.floats[heights[corner]];
        mesh[at + 2] = 2 * (y + 1 - (corner & 1));
        mesh[at + 3] = 1;
    }
}

/** Creates the ground's triangles. `normals` holds one normal for each corner of the grid, `width` + 1 in each row. */
export function createGroundMesh(
    ground: GroundGrid,
    normals: Float32Array,
    lightmaps: AtlasGrid,
): Float32Array<ArrayBuffer> {
    const { width, height, tiles, surfaces } = ground;
    const quadFloats = QUAD_VERTICES * GROUND_VERTEX_FLOATS;
    const mesh = new Float32Array(countQuads(ground) * quadFloats);
    for (let y = 0, s = 0, at = 0; y < height; y++) {
        for (let x = 0; x < width; x++, s += SURFACE_STRIDE) {
            const up = surfaces.integers[s + TILE_UP];
            const front = surfaces.integers[s + TILE_FRONT];
            const right = surfaces.integers[s + TILE_RIGHT];
            if (up >= 0) {
                setTop(mesh, at, ground, normals, x, y);
                setCoordinates(mesh, at, TOP_CORNERS, tiles, up, lightmaps);
                at += quadFloats;
            }
            if (front >= 0 && y + 1 < height) {
                setFront(mesh, at, ground, x, y);
                setCoordinates(mesh, at, FRONT_CORNERS, tiles, front, lightmaps);
                at += quadFloats;
            }
            if (right >= 0 && x + 1 < width) {
                setRight(mesh, at, ground, x, y);
                setCoordinates(mesh, at, RIGHT_CORNERS, tiles, right, lightmaps);
                at += quadFloats;
            }
        }
    }
    return mesh;
}

/** Creates a flat quad over each cell that has a top tile and a corner below the waves. Heights grow downwards. */
export function createWaterMesh(ground: GroundGrid, level: number, waveHeight: number): Float32Array<ArrayBuffer> {
    const { width, height, surfaces } = ground;
    const { floats, integers } = surfaces;
    const surface = level - waveHeight;
    const isWet = (s: number) =>
        integers[s + TILE_UP] >= 0 &&
        (floats[s] > surface || floats[s + 1] > surface || floats[s + 2] > surface || floats[s + 3] > surface);

    let quads = 0;
    for (let s = 0; s < floats.length; s += SURFACE_STRIDE) if (isWet(s)) quads++;

    const mesh = new Float32Array(quads * QUAD_VERTICES * WATER_VERTEX_FLOATS);
    for (let y = 0, s = 0, at = 0; y < height; y++) {
        for (let x = 0; x < width; x++, s += SURFACE_STRIDE) {
            if (!isWet(s)) continue;
            for (let vertex = 0; vertex < QUAD_VERTICES; vertex++, at += WATER_VERTEX_FLOATS) {
                const right = TOP_CORNERS[vertex] & 1;
                const far = TOP_CORNERS[vertex] >> 1;
                mesh[at] = 2 * (x + right);
                mesh[at + 1] = level;
                mesh[at + 2] = 2 * (y + far);
                mesh[at + 3] = ((x % WATER_REPEAT) + right) / WATER_REPEAT;
                mesh[at + 4] = ((y % WATER_REPEAT) + far) / WATER_REPEAT;
            }
        }
    }
    return mesh;
}
