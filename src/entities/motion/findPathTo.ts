import { PathFinding } from '../../renderer/map/grid/PathFinding';
import type { Entity } from '../Entity';

/**
 * Writes the path to `path`, up to the first cell from which `to` is in range. Returns the number of cells with the
 * start, or 0 if there is no path.
 */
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
