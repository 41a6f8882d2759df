/*
 * Drives the timer queue by hand and checks which callbacks ran, through names in a shared list or
 * a plain count. Tests start without timers at tick 0, so a delay equals the tick at which its
 * timer is due. Time moves only when a test calls `process`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { TickTimers } from './TickTimers';

let ran: string[] = [];
const note = (name: string) => () => void ran.push(name);

beforeEach(() => {
    TickTimers.free();
    // `free` drops the timers but keeps the current tick, so this sets it back to 0.
    TickTimers.process(0);
    ran = [];
});

test('timers run in the order in which they are due, then in the order in which they were set', () => {
    TickTimers.setTimeout(note('late'), 10);
    TickTimers.setTimeout(note('first'), 5);
    TickTimers.setTimeout(note('second'), 5);
    const cleared = TickTimers.setTimeout(note('cleared'), 1);
    TickTimers.clearTimeout(cleared);
    TickTimers.process(5);
    expect(ran).toEqual(['first', 'second']);
    TickTimers.process(10);
    expect(ran).toEqual(['first', 'second', 'late']);
});

test('one call runs at most as many timers as existed at its beginning', () => {
    TickTimers.setTimeout(() => {
        ran.push('a');
        // The current tick is still 0 here, so this timer is due at 0 and comes before 'b', which
        // is due at 10. It takes the second of the two runs that the call allows.
        TickTimers.setTimeout(note('c'), 0);
    }, 5);
    TickTimers.setTimeout(note('b'), 10);
    TickTimers.process(20);
    expect(ran).toEqual(['a', 'c']);
    TickTimers.process(20);
    expect(ran).toEqual(['a', 'c', 'b']);
});

test('an error in a timer does not stop the others', () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    TickTimers.setTimeout(() => {
        throw new Error('broken');
    }, 1);
    TickTimers.setTimeout(note('next'), 2);
    TickTimers.process(2);
    expect(ran).toEqual(['next']);
    expect(log).toHaveBeenCalledOnce();
    log.mockRestore();
});

test('many timers from a long time in the background do not block the game', () => {
    const count = 200_000;
    let done = 0;
    // This limit is generous for a queue, but too short for code that searches all timers each time.
    const startedAt = performance.now();
    const ids = Array.from({ length: count }, (_, i) => TickTimers.setTimeout(() => done++, (i * 7919) % 1500));
    for (const id of ids.filter((_, i) => i % 10 === 0)) TickTimers.clearTimeout(id);
    TickTimers.process(100_000);
    // One id in ten was cleared, which leaves 180,000. Cleared timers stay in the queue, but don't
    // count towards the limit of the call.
    expect(done).toBe(count * 0.9);
    expect(performance.now() - startedAt).toBeLessThan(10_000);
}, 60_000);
