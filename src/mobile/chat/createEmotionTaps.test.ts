import { expect, test } from 'vitest';
import { createEmotionTaps } from './createEmotionTaps';

test.each([
    { name: 'a double tap', times: [0, 600], usedAt: [600] },
    { name: 'two slow taps', times: [0, 601], usedAt: [] },
    { name: 'three quick taps', times: [0, 100, 200], usedAt: [100] },
    { name: 'the same emotion again too soon', times: [0, 500, 800, 1100], usedAt: [500] },
    { name: 'the same emotion again later', times: [0, 500, 1000, 1300], usedAt: [500, 1300] },
    { name: 'one tap each on two emotions', times: [0, 100], icons: [0, 1], usedAt: [] },
    { name: 'another emotion right afterwards', times: [0, 100, 200, 300], icons: [0, 0, 1, 1], usedAt: [100, 300] },
])('when an emotion is used: $name', ({ times, icons, usedAt }) => {
    const taps = createEmotionTaps();
    expect(times.filter((time, i) => taps.tap(icons?.[i] ?? 0, time))).toEqual(usedAt);
});
