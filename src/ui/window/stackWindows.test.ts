import { expect, test } from 'vitest';
import { stackWindows } from './stackWindows';

test.each([
    { name: 'gaps close', heights: [55, 50, 52], packed: [52, 50, 51], top: 53 },
    { name: 'equals stay equal', heights: [60, 60], packed: [50, 50], top: 51 },
    { name: 'a lower window keeps its place', heights: [40, 70], packed: [40, 50], top: 51 },
    { name: 'alone', heights: [], packed: [], top: 50 },
])('$name', ({ heights, packed, top }) => {
    expect(stackWindows(heights)).toEqual({ packed, top });
});
