import { beforeEach, expect, test } from 'vitest';
import { RefreshPacer } from './RefreshPacer';

beforeEach(() => RefreshPacer.reset());

/** The number of frames that are drawn from second 2 to second 12. The time before only fills the measurement. */
function countFrames(displayRate: number, limit: number): number {
    let frames = 0;
    let last = 0;
    for (let refresh = 1; refresh <= displayRate * 12; refresh++) {
        const now = (refresh * 1000) / displayRate;
        RefreshPacer.sample(now);
        const paced = RefreshPacer.next(now, last, limit);
        if (paced < 0) continue;
        last = paced;
        if (now > 2000) frames++;
    }
    return frames;
}

const cases = [
    { displayRate: 60, limit: 30, rate: 30 },
    { displayRate: 60, limit: 60, rate: 60 },
    { displayRate: 60.5, limit: 60, rate: 60.5 },
    { displayRate: 120, limit: 60, rate: 60 },
    { displayRate: 90, limit: 60, rate: 60 },
    { displayRate: 75, limit: 60, rate: 60 },
    { displayRate: 30, limit: 60, rate: 30 },
];
for (const { displayRate, limit, rate } of cases) {
    test(`a display of ${displayRate} Hz with the limit ${limit} draws ${rate} frames a second`, () => {
        expect(Math.abs(countFrames(displayRate, limit) - rate * 10)).toBeLessThanOrEqual(1);
        expect(RefreshPacer.targetRate(limit)).toBeCloseTo(rate, 3);
    });
}

test('while the rate of the display is unknown, and after a pause, frames are timed by the clock', () => {
    RefreshPacer.sample(1000);
    RefreshPacer.sample(5000);
    expect(RefreshPacer.refreshInterval()).toBe(0);
    expect(RefreshPacer.next(1010, 1000, 50)).toBe(-1);
    expect(RefreshPacer.next(1025, 1000, 50)).toBe(1020);
});

test('a display whose measured rate is close to the limit keeps its frame rate', () => {
    const measure = (rate: number) => {
        for (let i = 1; i <= 31; i++) RefreshPacer.sample((i * 1000) / rate);
        RefreshPacer.next(100_000, 0, 60);
        RefreshPacer.sample(0);
        return RefreshPacer.refreshesPerFrame(60, RefreshPacer.refreshInterval());
    };
    expect([60.65, 60.55, 60.4].map(measure)).toEqual([2, 2, 1]);
});
