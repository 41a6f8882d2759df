/*
 * Runs stickStep over a table of pushes in screen axes, where y grows downward, and compares the
 * whole cells that come back.
 */
import { expect, test } from 'vitest';
import { stickStep } from './stickStep';

/**
 * A push of 0.2 gives 2 * 0.2 = 0.4, which rounds to 0 cells; 0.3 gives 0.6 and so 1 cell.
 */
const cases = [
    { push: 'right', x: 1, y: 0, yaw: 0, step: [2, 0] },
    { push: 'up', x: 0, y: -1, yaw: 0, step: [0, 2] },
    { push: 'up and right', x: 0.7, y: -0.7, yaw: 0, step: [1, 1] },
    { push: 'slightly right', x: 0.3, y: 0, yaw: 0, step: [1, 0] },
    { push: 'hardly right', x: 0.2, y: 0, yaw: 0, step: [0, 0] },
    { push: 'up, the view turned to the side', x: 0, y: -1, yaw: 90, step: [-2, 0] },
];

test.each(cases)('$push', ({ x, y, yaw, step }) => {
    const [dx, dy] = stickStep(x, y, yaw);
    expect([dx + 0, dy + 0]).toEqual(step); // -0 is 0
});
