/*
 * Checks the path search on small maps drawn as text. `setMap` turns the signs into cell types and
 * installs the map in the shared `PathFinding` object, and `search` writes the cells of the result
 * as a string that is easy to compare. An empty string means that no path was found. Tests start
 * on an open field of 8 by 8 cells, which they can replace.
 */
import { beforeEach, expect, test } from 'vitest';
import { type CellList, PathFinding } from './PathFinding';

type Cell = [x: number, y: number];

const TYPES = { NONE: 1, WALKABLE: 2, WATER: 4, SNIPABLE: 8 };
/** The signs in drawn maps: # is blocked, . is open, ~ only lets shots pass, ? has no type. */
const SIGNS: Record<string, number> = { '#': 1, '.': 10, '~': 8, '?': 0 };

/**
 * All rows need the same length, because the cells lie in one array, row after row. In a map 5
 * cells wide, the cell 1,2 has the index 11.
 */
function setMap(...rows: string[]): void {
    const cells = Uint8Array.from([...rows.join('')].map((sign) => SIGNS[sign]));
    PathFinding.setGat({ width: rows[0].length, height: rows.length, cells, types: TYPES });
}

const openMap = (size: number) => setMap(...Array<string>(size).fill('.'.repeat(size)));

/**
 * `out` holds x and y in turn and may be longer than the path, so only the first `count` pairs are
 * read. The start is one of them.
 */
function search(from: Cell, to: Cell, range = 0, out: CellList = []): string {
    const count = PathFinding.search(...from, ...to, range, out);
    return Array.from({ length: count }, (_, i) => `${out[i * 2]},${out[i * 2 + 1]}`).join(' ');
}

beforeEach(() => openMap(8));

test('walks straight across an open field, and no farther than needed', () => {
    expect(search([1, 1], [6, 1])).toBe('1,1 2,1 3,1 4,1 5,1 6,1');
    expect(search([1, 1], [6, 1], 1)).toBe('1,1 2,1 3,1 4,1 5,1');
    expect(search([1, 1], [2, 1], 1)).toBe('1,1');
    // The target is 2 columns and 5 rows away, which takes 2 diagonal steps and then 3 straight
    // ones.
    expect(search([5, 5], [3, 0])).toBe('5,5 4,4 3,3 3,2 3,1 3,0');
});

/**
 * A diagonal step can't cut the corner of a blocked cell. So the route round the wall goes from
 * 0,1 to 0,2 before it turns to 1,2.
 */
const ROUTES: [name: string, map: string[], from: Cell, to: Cell, range: number, path: string][] = [
    ['round a wall', ['.....', '.###.', '.....'], [0, 1], [4, 1], 0, '0,1 0,2 1,2 2,2 3,2 4,2 4,1'],
    ['round what only arrows cross', ['.~.', '...'], [0, 0], [2, 0], 0, '0,0 0,1 1,1 2,1 2,0'],
    ['into the map corner', ['...', '#.#', '...'], [0, 2], [0, 0], 0, '0,2 1,2 1,1 1,0 0,0'],
    ['through cells without a type', ['.?.'], [0, 0], [2, 0], 0, '0,0 1,0 2,0'],
    ['up to the first cell in sight', ['...', '.#.', '.#.'], [0, 2], [2, 2], 1, '0,2 0,1 0,0 1,0 2,0 2,1'],
    ['not into a closed ring', ['.....', '.###.', '.#.#.', '.###.'], [0, 0], [2, 2], 0, ''],
    ['not onto a blocked cell', ['.#'], [0, 0], [1, 0], 0, ''],
];

for (const [name, map, from, to, range, path] of ROUTES) {
    test(`a route leads ${name}`, () => {
        setMap(...map);
        expect(search(from, to, range)).toBe(path);
    });
}

test('a target within range but behind a wall cannot be seen', () => {
    setMap('.#.');
    expect(PathFinding.searchLong(0, 0, 2, 0, 2, [])).toMatchObject({ success: false, inRange: true });
    setMap('.~.');
    expect(PathFinding.searchLong(0, 0, 2, 0, 2, [])).toMatchObject({ success: true, inRange: true, pathLength: 0 });
    setMap('..~.');
    // The target is 3 cells away. From 1,0 it is 2 away and the ~ doesn't block the sight, so one
    // step is enough. `pathLength` counts steps, without the start.
    const walk = PathFinding.searchLong(0, 0, 3, 0, 2, []);
    expect(walk).toEqual({ success: true, inRange: false, targetCell: [1, 0], pathLength: 1 });
});

test('a target on a blocked cell is reached from a cell beside it', () => {
    setMap('...#');
    expect(search([0, 0], [3, 0], 1)).toBe('0,0 1,0 2,0');
    expect(search([2, 0], [3, 0], 1)).toBe('2,0');
});

test('flying companions cross everything', () => {
    setMap('.#?.');
    const out: number[] = [];
    expect(PathFinding.searchLongIgnoreCellType(0, 0, 3, 0, 0, out)).toMatchObject({ success: true, pathLength: 3 });
    expect(out).toEqual([0, 0, 1, 0, 2, 0, 3, 0]);
});

test('a path that is longer than its list is cut', () => {
    openMap(64);
    const straight = new Int16Array(PathFinding.MAX_WALKPATH * 2);
    // The walk from column 0 to 32 has 33 cells, so the last one is cut.
    expect(search([0, 0], [32, 0], 0, straight).split(' ')).toHaveLength(32);
    PathFinding.updateGat(4, 0, TYPES.NONE);
    // This list has room for 4 cells. The cut takes away the end of the path, not its start.
    const detour = new Int16Array(8);
    expect(search([0, 0], [9, 0], 0, detour).split(' ')).toHaveLength(4);
    expect([...detour.slice(0, 2)]).toEqual([0, 0]);
});

test('a far target behind a wall ends the search early', () => {
    openMap(200);
    // The wall leaves a gap in row 199. A way round exists, but the search gives up before it gets
    // that far.
    for (let y = 0; y < 199; y++) PathFinding.updateGat(100, y, TYPES.NONE);
    expect(search([90, 90], [110, 90])).toBe('');
    expect(search([-5, 3], [300, 3])).toBe('');
});

test('every path is a walk over open cells, from the start to the target', () => {
    let seed = 7;
    const random = (limit: number) => {
        // The fixed seed gives the same map and routes in each run. The lowest bits of such a
        // generator repeat quickly, so they are dropped.
        seed = (Math.imul(seed, 1103515245) + 12345) >>> 1;
        return (seed >> 8) % limit;
    };
    const rows = Array.from({ length: 40 }, () => Array.from({ length: 40 }, () => (random(4) ? '.' : '#')).join(''));
    setMap(...rows);
    let found = 0;
    for (let i = 0; i < 500; i++) {
        const from: Cell = [random(40), random(40)];
        const to: Cell = [
            Math.min(39, Math.max(0, from[0] + random(21) - 10)),
            Math.min(39, Math.max(0, from[1] + random(21) - 10)),
        ];
        const path = search(from, to);
        if (path === '') continue;
        found++;
        const cells = path.split(' ').map((cell) => cell.split(',').map(Number));
        expect([cells[0], cells.at(-1)]).toEqual([from, to]);
        cells.slice(1).forEach(([x, y], step) => {
            // `slice(1)` shifts the indices by one, so `step` points to the cell before `[x, y]`.
            const [beforeX, beforeY] = cells[step];
            expect(Math.max(Math.abs(x - beforeX), Math.abs(y - beforeY))).toBe(1);
            expect(rows[y][x]).toBe('.');
        });
    }
    // Searches without a path are skipped above, so without this check the test would pass even if
    // none were found.
    expect(found).toBeGreaterThan(100);
});
