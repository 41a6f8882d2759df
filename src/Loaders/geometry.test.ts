/*
 * Checks the quad normal on a flat quad and on two degenerate ones, where one or both of its
 * triangles have no area.
 */
import { expect, test } from 'vitest';
import { calcQuadNormal } from './geometry';

const quads = [
    {
        name: 'a flat quad',
        corners: [
            [0, 3, 0],
            [2, 3, 0],
            [2, 3, 2],
            [0, 3, 2],
        ],
        normal: [0, -1, 0],
    },
    {
        name: 'a quad that is one triangle',
        corners: [
            [0, 0, 0],
            [2, 0, 0],
            [2, 0, 2],
            [2, 0, 2],
        ],
        normal: [0, -1, 0],
    },
    {
        name: 'a single point',
        corners: [
            [1, 2, 3],
            [1, 2, 3],
            [1, 2, 3],
            [1, 2, 3],
        ],
        normal: [0, 0, 0],
    },
];
for (const { name, corners, normal } of quads) {
    test(`the normal of ${name}`, () => {
        const [a, b, c, d] = corners;
        // For the flat quad, both triangles give (0, -4, 0) before scaling, hence -1 on y. With c
        // equal to d, the second triangle adds zero.
        const found = calcQuadNormal(a, b, c, d, [0, 0, 0]);
        found.forEach((value, axis) => {
            expect(value).toBeCloseTo(normal[axis]);
        });
    });
}
