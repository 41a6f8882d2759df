import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { clock } from './clock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("the game's time continues when the phone's clock is set back, and includes time asleep", () => {
    const start = clock.now();
    vi.setSystemTime(Date.now() - 3_600_000);
    vi.advanceTimersByTime(40);
    expect(clock.now() - start).toBe(40);
    vi.advanceTimersByTime(60);
    expect(clock.now() - start).toBe(100);
    vi.setSystemTime(Date.now() + 20_000);
    expect(clock.now() - start).toBe(20_100);
});

test("a recording can pause the game's time and make it faster or slower", () => {
    const play = (pace: number): number => {
        const before = clock.now();
        clock.pace = pace;
        vi.advanceTimersByTime(100);
        return clock.now() - before;
    };
    expect([0, 8, 0.5, 1].map(play)).toEqual([0, 800, 50, 100]);
});
