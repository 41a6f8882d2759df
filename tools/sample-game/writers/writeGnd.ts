import { ByteWriter } from './ByteWriter';
import type { WorldWater } from './writeRsw';

/** A value for each corner of a cell: (x, y), (x + 1, y), (x, y + 1), (x + 1, y + 1). */
export type Corners = readonly [number, number, number, number];

export interface GroundLightmap {
    /** The shadow: 8 x 8 bytes, 255 in full light. */
    readonly shadow: Uint8Array;
    /** The colour of the light: 8 x 8 x 3 bytes of red, green and blue that are added to the ground. */
    readonly colour: Uint8Array;
}

export interface GroundTile {
    readonly u: Corners;
    readonly v: Corners;
    readonly texture: number;
    readonly light: number;
    /** Red, green, blue and alpha. */
    readonly colour: Corners;
}

export interface GroundSurface {
    /** Heights in file units, 10 to the width of a cell. Greater values are lower. */
    readonly heights: Corners;
    /** Tile numbers, -1 for none. */
    readonly top: number;
    readonly front: number;
    readonly right: number;
}

export interface GroundFile {
    /** The file's version: 1.7, 1.8 or 1.9. Since 1.8, the file holds the water. */
    readonly version?: number;
    readonly width: number;
    readonly height: number;
    readonly textures: readonly string[];
    readonly lightmaps: readonly GroundLightmap[];
    readonly tiles: readonly GroundTile[];
    readonly surfaces: readonly GroundSurface[];
    readonly water?: WorldWater;
}

const NAME_LENGTH = 80;

function writeWater(w: ByteWriter, water: WorldWater | undefined, zones: boolean): void {
    const { level, type, waveHeight, waveSpeed, wavePitch, animSpeed } = water ?? {
        level: 0,
        type: 0,
        waveHeight: 1,
        waveSpeed: 2,
        wavePitch: 50,
        animSpeed: 3,
    };
    const writeRecord = () => w.f32(level).i32(type).f32(waveHeight, waveSpeed, wavePitch).i32(animSpeed);
    writeRecord().i32(1, 1);
    if (zones) writeRecord();
}

export function writeGnd(ground: GroundFile): Uint8Array<ArrayBuffer> {
    const { version = 1.7, width, height, textures, lightmaps, tiles, surfaces } = ground;
    const w = new ByteWriter().text('DPGN').version(version).u32(width).u32(height).f32(10);
    w.u32(textures.length).u32(NAME_LENGTH);
    for (const name of textures) w.text(name, NAME_LENGTH);
    w.i32(lightmaps.length, 8, 8, 1);
    for (const { shadow, colour } of lightmaps) w.bytes(shadow).bytes(colour);
    w.u32(tiles.length);
    for (const { u, v, texture, light, colour } of tiles) {
        const [red, green, blue, alpha] = colour;
        w.f32(...u, ...v)
            .u16(texture)
            .u16(light)
            .bytes([blue, green, red, alpha]);
    }
    for (const { heights, top, front, right } of surfaces) w.f32(...heights).i32(top, front, right);
    if (version >= 1.8) writeWater(w, ground.water, version >= 1.9);
    return w.finish();
}
