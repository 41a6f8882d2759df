import { toPowerOfTwo } from '../../core/gl/toPowerOfTwo';

export interface AtlasGrid {
    readonly columns: number;
    /** Size of the whole atlas in texels, powers of two. */
    readonly width: number;
    readonly height: number;
}

/** How square slots are laid out in an atlas, row by row. Whoever draws an atlas and whoever addresses it agree here. */
export function atlasGrid(count: number, slotSize: number): AtlasGrid {
    const side = Math.sqrt(count);
    return {
        columns: Math.max(1, Math.round(side)),
        width: toPowerOfTwo(Math.round(side) * slotSize),
        height: toPowerOfTwo(Math.ceil(side) * slotSize),
    };
}
