import { PathFinding } from '../../renderer/map/grid/PathFinding';
import type { Entity } from '../Entity';

/** Writes the cells from which `to` comes within range, the start first, and returns their number: 0 without a way. */
export function findPathTo(
    { position: to }: { readonly position: ArrayLike<number> },
    { position: from }: Entity,
    range: number,
    path: Int16Array,
): number {
    return PathFinding.search(
        Math.trunc(from[0]),
        Math.trunc(from[1]),
        Math.trunc(to[0]),
        Math.trunc(to[1]),
        range,
        path,
    );
}
