import { expect, test } from 'vitest';
import { findPlaceBeside } from './findPlaceBeside';

const AREA = { left: 0, top: 0, right: 1000, bottom: 700 };

const box = (left: number, top: number, width = 280, height = 180) => ({
    left,
    top,
    width,
    height,
    right: left + width,
    bottom: top + height,
});

test.each([
    ['to the right', box(250, 210), box(300, 200), { left: 588, top: 210 }],
    ['to the left', box(650, 210), box(700, 200), { left: 412, top: 210 }],
    ['below', box(100, 210), box(50, 200, 900), { left: 100, top: 388 }],
    ['above, and back into the screen', box(-30, 450), box(50, 400, 900), { left: 0, top: 212 }],
    ['no room', box(100, 210), box(50, 50, 900, 600), undefined],
])('%s', (_, own, other, place) => {
    expect(findPlaceBeside(own, other, AREA, { gap: 8 })).toEqual(place);
});
