/*
 * Checks routes on small maps drawn as text: a drawing becomes a request, and the route found is
 * turned back into text. A route that leads anywhere begins with the start cell twice, since the
 * first entry is only the start and the first step leaves from the same cell. The end doesn't
 * appear, because a step names the cell it leaves.
 */
import { expect, test } from 'vitest';
import { findRoute, type MapWarp, type RouteStep } from './findRoute';

/** Makes a request from a drawn map: S is the start, E the end, # a blocked cell. */
function createRequest(rows: string[], warps?: MapWarp[]) {
    const find = (sign: string) => {
        const y = rows.findIndex((row) => row.includes(sign));
        return [rows[y].indexOf(sign), y];
    };
    const [startX, startY] = find('S');
    const [endX, endY] = find('E');
    // 10 contains the bit 2 of `walkableType` and 1 doesn't, so comparing whole types instead of
    // bits would find no way.
    const cellTypes = Uint8Array.from([...rows.join('')].map((sign) => (sign === '#' ? 1 : 10)));
    const mapData = { width: rows[0].length, height: rows.length, cellTypes, walkableType: 2, warps };
    return { startX: startX + 0.7, startY, endX, endY: endY + 0.2, mapData };
}

const text = (route: readonly RouteStep[]) =>
    route.map(({ x, y, isWarp, warpId }) => `${x},${y}${isWarp ? `>${warpId}` : ''}`).join(' ');

const MAZE = ['S#...', '.#.#.', '...#E'];
const ISLANDS = ['S..#..E'];
/**
 * A warp also takes effect from the cells next to its source, so the expected route leaves from
 * 1,0 without stepping on 2,0.
 */
const WARP = { id: 7, srcX: 2, srcY: 0, destX: 4, destY: 0 };

const ROUTES: [name: string, rows: string[], warps: MapWarp[] | undefined, route: string][] = [
    ['to the next cell', ['SE'], undefined, '0,0 0,0'],
    ['round walls, one axis at a time', MAZE, undefined, '0,0 0,0 0,1 0,2 1,2 2,2 2,1 2,0 3,0 4,0 4,1'],
    ['nowhere without a warp', ISLANDS, [], ''],
    ['through a warp that it passes', ISLANDS, [WARP], '0,0 0,0 1,0>7 4,0 5,0'],
    ['through no warp that leads off the map', ISLANDS, [{ ...WARP, destX: 4, destY: 1 }], ''],
];
test.each(ROUTES)('a route leads %s', (_, rows, warps, route) => {
    expect(text(findRoute(createRequest(rows, warps)))).toBe(route);
});

test('there is no route to the start itself, to a blocked cell or from outside the map', () => {
    const request = createRequest(MAZE);
    expect(findRoute({ ...request, endX: 0.5, endY: 0 })).toEqual([]);
    expect(findRoute({ ...request, endX: 1, endY: 0 })).toEqual([]);
    expect(findRoute({ ...request, startX: -1 })).toEqual([]);
});

test('the last route is reused near its start, and joined from farther away', () => {
    const request = createRequest(['.'.repeat(12), `S${'.'.repeat(10)}E`]);
    const row = (from: number) => Array.from({ length: 11 - from }, (_, i) => ({ x: from + i, y: 0, isWarp: false }));
    // From the start 0,1 to 3,0 the distance is the larger of 3 and 1, which is just near enough.
    const near = row(3);
    expect(findRoute({ ...request, existingPath: near })).toBe(near);
    // The first quarter of the last route, which is the cell 4,0, isn't used.
    expect(text(findRoute({ ...request, startY: 0, existingPath: row(4) }))).toBe(
        '0,0 0,0 1,0 2,0 3,0 4,0 6,0 7,0 8,0 9,0 10,0',
    );
});
