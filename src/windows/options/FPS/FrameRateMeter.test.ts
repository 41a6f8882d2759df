/*
 * Feeds the meter with made-up ticks to check its warm-up, its rounding and its grades.
 */
import { expect, test } from 'vitest';
import { FrameRateMeter } from './FrameRateMeter';

test('the slow first seconds do not count as the lowest rate', () => {
    const meter = new FrameRateMeter();
    let tick = 70_000;
    const run = (frames: number, frameMs: number) => {
        for (let frame = 0; frame < frames; frame++) {
            tick += frameMs;
            meter.update(tick);
        }
    };
    meter.update(tick);
    run(10, 100);
    // Ends exactly 5000 ms after the first tick, which still belongs to the warm-up.
    run(200, 20);
    expect([meter.rate, meter.lowest]).toEqual([50, Number.POSITIVE_INFINITY]);
    run(34, 30);
    expect([meter.rate, meter.lowest]).toEqual([33.3, 33.3]);
    // 33.3 / 30 is good; without a target, 33.3 / 50 = 0.67 is a warning; 33.3 / 120 = 0.28 is
    // bad.
    expect([30, 0, 120].map((target) => meter.grade(target))).toEqual(['good', 'warn', 'bad']);
});
