/*
 * Checks each side that findPlaceBeside can choose, and the two cases in which it gives no place,
 * on a screen of 1000 by 700.
 */
import { expect, test } from 'vitest';
import { findPlaceBeside } from './findPlaceBeside';

const box = (left: number, top: number, width = 280, height = 180) => ({
    left,
    top,
    right: left + width,
    bottom: top + height,
});

// In the second case the obstacle ends at 300 + 280 = 580, and the gap of 8 gives 588.
test.each([
    ['touching is no overlap', box(20, 200), box(300, 200), undefined],
    ['to the right', box(250, 210), box(300, 200), [588, 210]],
    ['to the left', box(650, 210), box(700, 200), [412, 210]],
    ['below', box(100, 210), box(50, 200, 900), [100, 388]],
    ['above, and back into the screen', box(-30, 450), box(50, 400, 900), [0, 212]],
    ['no room', box(100, 210), box(50, 50, 900, 600), undefined],
])('%s', (_, own, obstacle, place) => {
    expect(findPlaceBeside(own, obstacle, { width: 1000, height: 700 })).toEqual(place);
});
