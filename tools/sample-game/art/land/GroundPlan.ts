import type { Triple } from '../../writers/writeRsw';

/** A thing on a map. Places are in walk cells, from the south-west corner. */
export interface PlannedModel {
    readonly file: string;
    readonly x: number;
    readonly y: number;
    readonly turn?: number;
    readonly scale?: number;
    /** Half the width and depth of the cells that nobody can walk on. */
    readonly blocks?: readonly [number, number];
    readonly shade?: number;
}

/** A place that shows an entry of the effect table, in walk cells. */
export interface PlannedEffect {
    readonly id: number;
    readonly x: number;
    readonly y: number;
}

/** What a map looks like; places and heights are in ground cells and their widths, heights growing upward. */
export interface GroundPlan {
    readonly name: string;
    /** Ground cells along each side; each holds 2 x 2 walk cells. */
    readonly side: number;
    /** How far nobody gets to the edge of the ground, in ground cells. */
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
