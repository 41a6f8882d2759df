import { expect, test } from 'vitest';
import { nextWalkStep } from './nextWalkStep';

/** The player stands in the middle; rows go from north to south, and # is not free. */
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
];

test.each(cases)('the next step with the joystick: $name', ({ map, direction, cell }) => {
    const isFree = (x: number, y: number) => map[2 - (y - 50)]?.[x - 50 + 2] === '.';
    const next = nextWalkStep([50.4, 49.6, 0], direction, isFree, 2);
    expect(next).toEqual(cell && [50 + cell[0], 50 + cell[1]]);
});
