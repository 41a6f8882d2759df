/*
 * Checks the pure calculations behind the maps: comparing names, converting between cells and
 * pixels, finding a walkable cell, and choosing and placing the boxes of the world map. The cases
 * need no page, and their expected numbers can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { WorldMapArea } from '../../db/tables/world/WorldMapList';
import { normaliseMapName } from './mapNames';
import { MiniMapView, NavigationView } from './mapViews';
import { findClosestWalkableCell } from './Navigation/findClosestWalkableCell';
import { fitView, listSections, readSettings } from './WorldMap/worldLayout';

// The ending goes first, then the case, then one copy suffix. "_a" stays whole because a suffix
// needs a character before it, and "port_a_b" loses only its last part.
test('copies of a map count as the map', () => {
    expect(['Port_A.gat', 'port_e', '_a', 'port_a_b'].map(normaliseMapName)).toEqual([
        'port',
        'port_e',
        '_a',
        'port_a',
    ]);
});

// At zoom 1 the factor is 10, so the picture's side is 128 * 512 / 400 = 163.84 and a cell takes
// 0.64 pixels. Cell 138 is 10 cells right of the player: 64 + 6.4, cut to 70.
test.each([
    { zoom: 0, cell: [0, 0], point: [0, 96], picture: [0, 0, 128] },
    { zoom: 0, cell: [128, 64], point: [64, 64], picture: [0, 0, 128] },
    { zoom: 1, cell: [138, 64], point: [70, 64], picture: [-18, -18, 164] },
])('the mini map at zoom $zoom has $cell at $point', ({ zoom, cell, point, picture }) => {
    const view = new MiniMapView();
    view.update(256, 128, zoom, 128, 64);
    expect([view.toX(cell[0]), view.toY(cell[1])]).toEqual(point);
    expect([view.left, view.top, view.side].map(Math.round)).toEqual(picture);
});

test('the navigation canvas has the map in its middle', () => {
    // The height limits the scale: 230 / 200 = 1.15. The map is then 115 pixels wide, which leaves
    // 82.5 on either side, and a point in that margin is clamped to the nearest edge cell.
    const view = new NavigationView(100, 200);
    expect([view.toX(0), view.toY(0)].map((value) => value.toFixed(1))).toEqual(['82.5', '230.0']);
    expect(view.toCell(140, 115)).toEqual({ x: 50, y: 100 });
    expect(view.toCell(0, 0)).toEqual({ x: 0, y: 200 });
});

// The first row is y = 0. In the second case (0, 0) is open but only touches the start at a
// corner, and of the open sides (2, 1) and (1, 2) the one with the lower y wins.
test.each([
    { name: 'the cell itself', rows: ['...', '...', '...'], found: { x: 1, y: 1 } },
    { name: 'the lowest of those at a side, not a corner', rows: ['.##', '##.', '#.#'], found: { x: 2, y: 1 } },
    { name: 'none when all are walls, not even one across the edge', rows: ['###', '###', '###'], found: undefined },
])('the closest walkable cell is $name', ({ rows, found }) => {
    const cellTypes = [...rows.join('')].map((cell) => (cell === '.' ? 2 : 1));
    expect(findClosestWalkableCell({ width: 3, height: 3, cellTypes, walkableType: 2 }, 1, 1)).toEqual(found);
});

const area = (id: string, more: Partial<WorldMapArea> = {}): WorldMapArea => ({
    ...{ id, name: id, ep_from: 0, ep_to: 99, left: 0, top: 0, width: 20, height: 20 },
    ...more,
});

test('the episode and the lists of added and removed maps decide which boxes are shown', () => {
    const areas = [area('a'), area('b'), area('c')];
    const list = (settings: object) => listSections(areas, readSettings(settings)).map((section) => section.area.id);
    expect(list({ add: 'no list' })).toEqual(['a', 'b', 'c']);
    // Episode 99 lies outside every range here, as ep_to is exclusive. Adding brings back "a" and
    // "b", but removal outranks adding, so "b" goes again.
    expect(list({ episode: 99, add: ['a', 'b'], remove: ['b'] })).toEqual(['a']);
});

// The centres are 100 apart and each box takes 10 off the line, which leaves 80 starting at x =
// 20. "deep" has the same corner as "cave", so it counts as stacked.
test('a dungeon is joined to its map from edge to edge', () => {
    const areas = [
        area('field', { index: 1, left: 100 }),
        area('cave', { index: 1, type: 1 }),
        area('deep', { index: 2, type: 1 }),
    ];
    expect(listSections(areas, readSettings(null))).toMatchObject([
        { kind: 'dungeon', connector: { x: 20, y: 10, length: 80, radians: 0 } },
        { kind: 'dungeon', connector: undefined },
        { kind: 'stacked' },
    ]);
});

// The first screen is limited by its height, (917 - 17) / 1024, and the second by its width, 1000
// / 1280.
test('the world fits the screen', () => {
    expect(fitView(1600, 917)).toEqual({ width: 1125, height: 900 });
    expect(fitView(1000, 1017)).toEqual({ width: 1000, height: 800 });
});
