/*
 * Builds small square maps from rows of text, loads them into the shared `WalkGrid` and compares
 * the start cell found there. Each case replaces the grid of the one before.
 */
import { expect, test } from 'vitest';
import { WalkGrid } from '../renderer/map/grid/WalkGrid';
import { findStartCell } from './findStartCell';

/** The rows of a square map from y = 0 on; "+" can be walked on. */
const cases = [
    { name: 'the middle', rows: ['+++', '+++', '+++'], start: [1, 1] },
    {
        name: 'the first row of the ring before its sides',
        rows: ['.....', '...+.', '.+...', '.....', '.....'],
        start: [3, 1],
    },
    { name: 'the outermost ring', rows: ['.....', '.....', '.....', '.....', '....+'], start: [4, 4] },
    { name: 'a cell beyond the last ring is not found', rows: ['+...', '....', '....', '....'], start: [2, 2] },
];

test.each(cases)('the start cell: $name', ({ rows, start }) => {
    const types = [...rows.join('')].map((cell) => (cell === '+' ? WalkGrid.TYPE.WALKABLE : WalkGrid.TYPE.NONE));
    // A cell takes five numbers, with its type as the last; the four zeros before it don't matter
    // here.
    const cells = Float32Array.from(types.flatMap((type) => [0, 0, 0, 0, type]));
    WalkGrid.init({ width: rows.length, height: rows.length, cells });
    // On the map of 4 by 4 the middle is (2, 2) and the search ends after ring 1, so (0, 0) is
    // never tried.
    expect(findStartCell()).toEqual(start);
});
