/** Records of 32-bit numbers as they are stored in the ground file, readable as floats and as integers. */
export interface GroundRows {
    readonly count: number;
    readonly floats: Float32Array<ArrayBuffer>;
    readonly integers: Int32Array<ArrayBuffer>;
}

/** The numbers in one tile: u1 to u4, v1 to v4, the texture with the lightmap in the upper half, and the colour. */
export const TILE_STRIDE = 10;
export const TILE_INDICES = 8;
export const TILE_COLOR = 9;

/** The numbers in one surface: four corner heights, then the tiles on top, in front and at the right; -1 for none. */
export const SURFACE_STRIDE = 7;
export const TILE_UP = 4;
export const TILE_FRONT = 5;
export const TILE_RIGHT = 6;

/** The number of texels along a lightmap's side. */
export const LIGHTMAP_SIZE = 8;
