/*
 * Draws the surroundings of the player as text and checks which cell a push leads to. A step of
 * one cell is doubled if the cell behind is free: [1, 1] leads from (2, 2) to (4, 4).
 */
import { expect, test } from 'vitest';
import { findStickCell } from './findStickCell';

/** The player stands in the middle; rows from the north down, "#" can't be walked on. */
const cases: { name: string; map: string[]; step: [number, number]; cell: [number, number] | undefined }[] = [
    { name: 'free way', map: ['.....', '.....', '.....', '.....', '.....'], step: [2, 0], cell: [4, 2] },
    { name: 'one short step', map: ['.....', '.....', '.....', '.....', '.....'], step: [1, 1], cell: [4, 4] },
    { name: 'up to a wall', map: ['.....', '.....', '....#', '.....', '.....'], step: [2, 0], cell: [3, 2] },
    { name: 'against a wall', map: ['.....', '.....', '...##', '.....', '.....'], step: [2, 0], cell: undefined },
    { name: 'along a wall', map: ['#####', '#####', '.....', '.....', '.....'], step: [1, 1], cell: [4, 2] },
    {
        name: 'no push on a blocked cell',
        map: ['.....', '.....', '..#..', '.....', '.....'],
        step: [0, 0],
        cell: [2, 2],
    },
];

test.each(cases)('the walk after a push of the stick: $name', ({ map, step, cell }) => {
    // The position rounds to the cell (2, 2). Since y grows to the north, row 0 of the text is y =
    // 4. Cells outside the map give `undefined` and so count as blocked.
    expect(findStickCell([2.2, 1.9], step, (x, y) => map[4 - y]?.[x] === '.')).toEqual(cell);
});
