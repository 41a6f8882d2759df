import pathfinding from 'pathfinding';
import { PathFinding } from '../src/renderer/map/grid/PathFinding';

// Finds walks as characters ask for them, against the same walks on the same grid with the package `pathfinding`.

const SIZE = 100;
const SEARCHES = 1000;
const ROUNDS = 7;
/** Longest distance of a single walk, in cells. */
const REACH = 14;
const BLOCKED = 1;
const WALKABLE = 2;

let seed = 1;
function random(limit: number): number {
    seed = (Math.imul(seed, 1103515245) + 12345) >>> 1;
    return (seed >> 8) % limit;
}

const cells = Uint8Array.from({ length: SIZE * SIZE }, () => (random(5) === 0 ? BLOCKED : WALKABLE));
const rows = Array.from({ length: SIZE }, (_, y) =>
    Array.from(cells.subarray(y * SIZE, (y + 1) * SIZE), (type) => (type === WALKABLE ? 0 : 1)),
);
const grid = new pathfinding.Grid(rows);
const finder = new pathfinding.AStarFinder({
    diagonalMovement: pathfinding.DiagonalMovement.OnlyWhenNoObstacles,
});
PathFinding.setGat({ width: SIZE, height: SIZE, cells, types: { NONE: BLOCKED, WALKABLE, SNIPABLE: 8 } });
const path = new Int16Array(PathFinding.MAX_WALKPATH * 2);

type Walk = readonly [x0: number, y0: number, x1: number, y1: number];

/** Creates walks that both searches can solve, but not by a straight line. */
function makeWalks(): Walk[] {
    const walks: Walk[] = [];
    while (walks.length < SEARCHES) {
        const x = REACH + random(SIZE - 2 * REACH);
        const y = REACH + random(SIZE - 2 * REACH);
        const walk = [x, y, x + random(2 * REACH + 1) - REACH, y + random(2 * REACH + 1) - REACH] as const;
        const isOpen = cells[x + y * SIZE] === WALKABLE;
        if (!isOpen || PathFinding.searchLong(...walk, 0, path).success) continue;
        if (PathFinding.search(...walk, 0, path) > 0 && finder.findPath(...walk, grid.clone()).length > 0) {
            walks.push(walk);
        }
    }
    return walks;
}

/** The package marks the grid it searches, so it gets a fresh one each time, which is not counted. */
function measurePackage(walks: readonly Walk[]): number {
    let total = 0;
    for (const walk of walks) {
        const fresh = grid.clone();
        const start = performance.now();
        finder.findPath(...walk, fresh);
        total += performance.now() - start;
    }
    return total;
}

function measureOwn(walks: readonly Walk[]): number {
    const start = performance.now();
    for (const walk of walks) PathFinding.search(...walk, 0, path);
    return performance.now() - start;
}

const walks = makeWalks();
const fastestMs = (measure: (walks: readonly Walk[]) => number) =>
    Math.min(...Array.from({ length: ROUNDS }, () => measure(walks)));
const ratio = fastestMs(measureOwn) / fastestMs(measurePackage);
console.log(`${SEARCHES} path searches: ${ratio.toFixed(2)} times the package pathfinding (below 1)`);
