import type { Triple } from '../../writers/writeRsw';

/** A thing on a map. Places are in walk cells, from the south-west corner. */
export interface PlannedModel {
    readonly file: string;
    readonly x: number;
    readonly y: number;
    readonly turn?: number;
    readonly scale?: number;
    /** Half the width and depth of the blocked cells under the model. */
    readonly blocks?: readonly [number, number];
    readonly shade?: number;
}

/**
 * An effect that the map shows at a place. `id` is its number in the effect table, and the place is counted in walk
 * cells.
 */
export interface PlannedEffect {
    readonly id: number;
    readonly x: number;
    readonly y: number;
}

/** The plan of a map. Places and heights are in ground cells and their widths, and heights grow upward. */
export interface GroundPlan {
    readonly name: string;
    /** Ground cells along each side; each holds 2 x 2 walk cells. */
    readonly side: number;
    /** Width of the blocked border of the map, in ground cells. */
    readonly border: number;
    readonly height: (x: number, y: number) => number;
    /** Whether the corner of a cell is bare earth. */
    readonly bare: (x: number, y: number) => boolean;
    /** Ground cells along a side of the grass texture, which is 4 cells wide unless this says otherwise. */
    readonly grassCells?: number;
    readonly water?: number;
    readonly tint: Triple;
    readonly models: readonly PlannedModel[];
    readonly effects?: readonly PlannedEffect[];
}
