/*
 * Finds a walkable cell at or near a given one by testing growing square rings, and gives
 * undefined if no ring up to the radius has one.
 */
import type { RouteMap } from '../../../worker/route/findRoute';

const DEFAULT_RADIUS = 10;

export interface Cell {
    readonly x: number;
    readonly y: number;
}

/**
 * The cell itself if it is walkable, or else the nearest walkable cell around it. The search goes outward ring by ring.
 */
export function findClosestWalkableCell(grid: RouteMap, x: number, y: number, radius = 0): Cell | undefined {
    const { width, height, cellTypes, walkableType } = grid;
    const isWalkable = (cellX: number, cellY: number) =>
        cellX >= 0 && cellY >= 0 && cellX < width && cellY < height && cellTypes[cellX + cellY * width] & walkableType;
    // A radius of 0 means the default of 10.
    for (let ring = 0; ring <= (radius || DEFAULT_RADIUS); ring++) {
        let closest: Cell | undefined;
        let least = Number.POSITIVE_INFINITY;
        for (let dy = -ring; dy <= ring; dy++) {
            // The top and bottom rows are tested in full, the others only at both ends. Ring 0
            // gets stride 1, since 0 would loop forever.
            const stride = Math.abs(dy) === ring ? 1 : 2 * ring;
            for (let dx = -ring; dx <= ring; dx += stride) {
                if (dx * dx + dy * dy >= least || !isWalkable(x + dx, y + dy)) continue;
                least = dx * dx + dy * dy;
                closest = { x: x + dx, y: y + dy };
            }
        }
        if (closest) return closest;
    }
    return undefined;
}
