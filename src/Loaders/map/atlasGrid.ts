import { toPowerOfTwo } from '../../core/gl/toPowerOfTwo';

export interface AtlasGrid {
    readonly columns: number;
    /** The size of the whole atlas in texels; both sides are powers of two. */
    readonly width: number;
    readonly height: number;
}

/**
 * The layout of square slots in an atlas, row by row. The code that draws an atlas and the code that reads it both use
 * this.
 */
export function atlasGrid(count: number, slotSize: number): AtlasGrid {
    const side = Math.sqrt(count);
    return {
        columns: Math.max(1, Math.round(side)),
        width: toPowerOfTwo(Math.round(side) * slotSize),
        height: toPowerOfTwo(Math.ceil(side) * slotSize),
    };
}
