import { afterEach, expect, test, vi } from 'vitest';
import { clock } from './clock';

afterEach(() => void vi.useRealTimers());

test("the game's time goes on when the phone's clock is set back, and counts the time asleep", () => {
    vi.useFakeTimers();
    const start = clock.now();
    vi.setSystemTime(Date.now() - 3_600_000);
    vi.advanceTimersByTime(40);
    expect(clock.now() - start).toBe(40);
    vi.advanceTimersByTime(60);
    expect(clock.now() - start).toBe(100);
    vi.setSystemTime(Date.now() + 20_000);
    expect(clock.now() - start).toBe(20_100);
});
