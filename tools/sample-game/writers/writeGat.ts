import { ByteWriter } from './ByteWriter';
import type { Corners } from './writeGnd';

/** Raw terrain numbers of the altitude file. */
export const TERRAIN = { WALKABLE: 0, BLOCKED: 1, WATER: 3, CLIFF: 5 } as const;

export interface AltitudeCell {
    /** Heights in file units, 5 to a cell. Greater values are lower. */
    readonly heights: Corners;
    readonly terrain: number;
}

interface AltitudeFile {
    readonly width: number;
    readonly height: number;
    readonly cells: readonly AltitudeCell[];
}

export function writeGat({ width, height, cells }: AltitudeFile): Uint8Array<ArrayBuffer> {
    const w = new ByteWriter().text('DPAT').version(1.2).u32(width).u32(height);
    for (const { heights, terrain } of cells) w.f32(...heights).u32(terrain);
    return w.finish();
}
