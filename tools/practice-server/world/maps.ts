import PF from 'pathfinding';
import { buildAltitude } from '../../sample-game/art/land/buildMap';
import { MEADOW, ORCHARD } from '../../sample-game/art/land/groundPlans';
import { TERRAIN } from '../../sample-game/writers/writeGat';
import type { Cell } from '../PacketWriter';

export const MAPS = { meadow: MEADOW.name, orchard: ORCHARD.name } as const;
export const START_CELL: Cell = [44, 44];

export interface Place {
    /** The map's name without an ending. */
    readonly map: string;
    readonly cell: Cell;
}

/** The longest way in cells that a client walks at once. */
const LONGEST_WALK = 32;
const GAT_HEADER_BYTES = 14;
const GAT_CELL_BYTES = 20;
const GAT_TERRAIN_AT = 16;
const FREE_TERRAIN: readonly number[] = [TERRAIN.WALKABLE, TERRAIN.WATER];

const grids = new Map<string, PF.Grid>();

function gridOf(map: string): PF.Grid {
    const known = grids.get(map);
    if (known) return known;
    const plan = [MEADOW, ORCHARD].find(({ name }) => name === map);
    if (!plan) throw new Error(`There is no map ${map}`);
    const gat = Buffer.from(buildAltitude(plan));
    const side = plan.side * 2;
    const grid = new PF.Grid(side, side);
    for (let i = 0; i < side * side; i++) {
        const terrain = gat.readUInt32LE(GAT_HEADER_BYTES + i * GAT_CELL_BYTES + GAT_TERRAIN_AT);
        grid.setWalkableAt(i % side, Math.floor(i / side), FREE_TERRAIN.includes(terrain));
    }
    grids.set(map, grid);
    return grid;
}

export const isFree = (map: string, [x, y]: Cell): boolean => gridOf(map).isWalkableAt(x, y);

/** Distance in steps. A diagonal step counts as one. */
export const distance = (a: Cell, b: Cell): number => Math.max(Math.abs(a[0] - b[0]), Math.abs(a[1] - b[1]));

function findStraightWay(map: string, from: Cell, to: Cell): Cell[] {
    const next: Cell = [from[0] + Math.sign(to[0] - from[0]), from[1] + Math.sign(to[1] - from[1])];
    return distance(from, to) > 0 && isFree(map, next) ? [next, ...findStraightWay(map, next, to)] : [];
}

/**
 * Returns the cells of a walk. If the goal can't be reached, the walk leads straight towards it until something is in
 * the way.
 */
export function findWay(map: string, from: Cell, to: Cell): Cell[] {
    const finder = new PF.AStarFinder({ diagonalMovement: PF.DiagonalMovement.OnlyWhenNoObstacles });
    const canSearch = isFree(map, from) && isFree(map, to);
    const found = canSearch ? finder.findPath(...from, ...to, gridOf(map).clone()) : [];
    const way = found.length > 0 ? found.slice(1).map(([x, y]): Cell => [x, y]) : findStraightWay(map, from, to);
    return way.slice(0, LONGEST_WALK);
}
