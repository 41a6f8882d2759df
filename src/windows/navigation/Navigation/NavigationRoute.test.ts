/*
 * Checks the chain of maps that `findPathBetweenMaps` returns, using small link and distance
 * tables written into `LoadedTables`. Each case replaces both tables, searches from cell 0, 0 of
 * "a", and compares the links taken as map name plus link id. A last test covers a start and
 * target on one map.
 */
import { expect, test } from 'vitest';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { NavigationRoute } from './NavigationRoute';

/**
 * Fills the 11 values that `readLink` expects. As walks start at 0, 0 and `y` is 0, `x` is the
 * walking distance to a first link.
 */
const link = (from: string, id: number, to: string, x = id, type = 200) => [from, id, type, 0, '', '', x, 0, to, 0, 0];
/**
 * Only maps with an outgoing link become graph nodes, so without this "z" could not be reached.
 */
const BACK = link('z', 9, 'a');
/**
 * "b" and "c" have no links here, so only the distance table can lead to "z".
 */
const FORK = [link('a', 1, 'b'), link('a', 2, 'c'), BACK];

/** Every route leads from "a" to "z". `taken` lists its links. */
const cases = [
    { name: 'two links', links: [link('a', 1, 'b'), link('b', 2, 'z'), BACK], taken: ['a1', 'b2'] },
    { name: 'the first of two links', links: [link('a', 1, 'z', 50), link('a', 2, 'z'), BACK], taken: ['a1'] },
    {
        name: 'the nearer of two ways',
        links: [link('a', 1, 'b', 50), link('a', 2, 'c'), link('b', 3, 'z'), link('c', 4, 'z'), BACK],
        taken: ['a2', 'c4'],
    },
    {
        name: 'fewer hops before distance',
        links: FORK,
        reaches: [
            [1, ['z', 3, 5]],
            [2, ['z', 2, 900]],
        ],
        taken: ['a2'],
    },
    {
        name: 'the shorter of equal hops',
        links: FORK,
        reaches: [
            [1, ['z', 2, 9]],
            [2, ['z', 2, 5]],
            [7, ['z', 1, 1]],
        ],
        taken: ['a2'],
    },
    { name: 'no service that was not asked for', links: [link('a', 1, 'z', 1, 202), BACK], taken: undefined },
    { name: 'a service', links: [link('a', 1, 'z', 1, 202), BACK], types: [200, 202], taken: ['a1'] },
    { name: 'no way to a map without links', links: [link('a', 1, 'z')], taken: undefined },
    { name: 'no way from records that are cut short', links: [link('a', 1, 'z').slice(0, 10), BACK], taken: undefined },
];

// The last hop is the target and has no `warpId`, so it is cut off and compared separately.
test.each(cases)('the route takes $name', ({ links, reaches = [], types, taken }) => {
    Object.assign(LoadedTables, { Navi_Link: links, Navi_Distance: [0, 'a', 0, reaches] });
    const route = NavigationRoute.findPathBetweenMaps('a.gat', 0, 0, 'z.gat', 7, 8, types);
    expect(route?.slice(0, -1).map(({ map, warpId }) => map + warpId)).toEqual(taken);
    if (taken) expect(route?.at(-1)).toEqual({ map: 'z', x: 7, y: 8 });
});

test('a place on the same map needs no table', () => {
    LoadedTables.Navi_Link = [];
    expect(NavigationRoute.findPathBetweenMaps('a.gat', 0, 0, 'a', 7, 8)).toEqual([{ map: 'a', x: 7, y: 8 }]);
});
