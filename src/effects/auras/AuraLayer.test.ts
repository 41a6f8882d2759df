/*
 * Checks that the disc sizes return to the same values after whole cycles.
 */
import { expect, test } from 'vitest';
import { AuraLayer } from './AuraLayer';

// A cycle has 120 steps, so the last row runs a thousand cycles and must match the second.
test.each([
    [1, [115.2716, 115.2716, 129.6439, 129.8561]],
    [120, [115.27, 115.27, 129.646, 129.857]],
    [120_000, [115.27, 115.27, 129.646, 129.857]],
])('the discs breathe without drifting: after %i steps', (steps, sizes) => {
    const layers = [new AuraLayer(0, 100, 15), new AuraLayer(1, 100, 15)];
    for (let i = 0; i < steps; i++) for (const layer of layers) layer.advance();
    expect(layers.flatMap(({ width, height }) => [width, height])).toEqual(
        sizes.map((size) => expect.closeTo(size, 3)),
    );
});
