/*
 * Checks the shape of a band at chosen moments of its life, for the animation numbers 0 to 5.
 */
import { expect, test } from 'vitest';
import { writeCylinderShape } from './writeCylinderShape';

// In the falling case, 750 of 1000 ms leave a width of 0.25 and a height of 0.5, so 2, 8 and 4
// become 0.5, 2 and 2.
test.each([
    ['stays as it is', 0, 250, 1000, [2, 8, 4]],
    ['rises for a second of a long life', 1, 500, 3000, [2, 8, 2]],
    ['has risen after that second', 1, 1500, 3000, [2, 8, 4]],
    ['rises over all of a short life', 1, 200, 800, [2, 8, 1]],
    ['opens', 2, 250, 3000, [2, 2, 4]],
    ['shrinks as it falls again', 3, 750, 1000, [0.5, 2, 2]],
    ['grows', 4, 250, 1000, [0.5, 2, 4]],
    ['grows no further in a late last frame', 4, 9000, 1000, [2, 8, 4]],
    ['is highest in the middle of its life', 5, 500, 1000, [2, 8, 4]],
])('a band %s', (_, animation, elapsed, life, expected) => {
    const shape = new Float32Array(3);
    writeCylinderShape(shape, { animation, bottomSize: 2, topSize: 8, height: 4 }, elapsed, life);
    expect([...shape]).toEqual(expected);
});
