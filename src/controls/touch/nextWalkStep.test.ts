import { expect, test } from 'vitest';
import { nextWalkStep } from './nextWalkStep';

/** The player stands in the middle; rows go from north to south. # is a wall, and somebody stands on each o. */
const cases = [
    { name: 'two steps ahead', map: ['.....', '.....', '.....', '.....', '.....'], direction: [1, 0], cell: [2, 0] },
    {
        name: 'one step before a wall',
        map: ['.....', '.....', '....#', '.....', '.....'],
        direction: [1, 0],
        cell: [1, 0],
    },
    { name: 'a wall ahead', map: ['.....', '.....', '...#.', '.....', '.....'], direction: [1, 0], cell: undefined },
    {
        name: 'a corner beside the second step',
        map: ['.....', '....#', '.....', '.....', '.....'],
        direction: [1, 1],
        cell: [1, 1],
    },
    { name: 'along a wall', map: ['.....', '.###.', '.....', '.....', '.....'], direction: [1, 1], cell: [1, 0] },
    {
        name: 'along the wall of a corner',
        map: ['.....', '.#.#.', '...#.', '.....', '.....'],
        direction: [1, 1],
        cell: [0, 1],
    },
    {
        name: 'around an obstacle, first in the larger part of the direction',
        map: ['.....', '...#.', '.....', '.....', '.....'],
        direction: [0.6, 0.8],
        cell: [0, 1],
    },
    {
        name: 'along a wall on a slow line, but not past its end',
        map: ['', '..###..', '.......'],
        direction: [1, 1],
        steps: 4,
        cell: [2, 0],
    },
    { name: 'up to a wall on a slow line', map: ['', '', '......#'], direction: [1, 0], steps: 4, cell: [3, 0] },
    { name: 'past somebody', map: ['.....', '.ooo.', '.o.o.', '.ooo.', '.....'], direction: [1, 0], cell: [2, 0] },
    { name: 'past a whole row', map: ['', '', '...oo.'], direction: [1, 0], cell: [3, 0] },
    { name: 'not past too many', map: ['', '', '...ooo.'], direction: [1, 0], cell: undefined },
    { name: 'not through a wall', map: ['', '', '...o#.'], direction: [1, 0], cell: undefined },
    {
        name: 'past somebody, slantwise',
        map: ['.....', '...o.', '.....', '.....', '.....'],
        direction: [1, 1],
        cell: [2, 2],
    },
    {
        name: 'beside a corner, not past somebody',
        map: ['.....', '...o.', '...#.', '.....', '.....'],
        direction: [1, 1],
        cell: [0, 1],
    },
];

test.each(cases)('the next step with the joystick: $name', ({ map, direction, steps = 2, cell }) => {
    const at = (x: number, y: number) => map[2 - (y - 50)]?.[x - 50 + 2];
    const isFree = (x: number, y: number) => at(x, y) === '.';
    const isWalkable = (x: number, y: number) => isFree(x, y) || at(x, y) === 'o';
    const next = nextWalkStep([50.4, 49.6, 0], direction, isFree, steps, isWalkable);
    expect(next).toEqual(cell && [50 + cell[0], 50 + cell[1]]);
});
