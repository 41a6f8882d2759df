import { beforeEach, expect, test, vi } from 'vitest';
import { TickTimers } from './TickTimers';

let ran: string[] = [];
const note = (name: string) => () => void ran.push(name);

beforeEach(() => {
    TickTimers.free();
    TickTimers.process(0);
    ran = [];
});

test('timers run by due tick, then in the order of their setting', () => {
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

test('one call runs no more timers than there were as it began', () => {
    TickTimers.setTimeout(() => {
        ran.push('a');
        TickTimers.setTimeout(note('c'), 0);
    }, 5);
    TickTimers.setTimeout(note('b'), 10);
    TickTimers.process(20);
    expect(ran).toEqual(['a', 'c']);
    TickTimers.process(20);
    expect(ran).toEqual(['a', 'c', 'b']);
});

test('a timer that throws does not keep the others from running', () => {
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

test('what a long time in the background has gathered does not hold up the game', () => {
    const count = 200_000;
    let done = 0;
    // Far more than it takes, and far less than when every timer costs more the more there are.
    const startedAt = performance.now();
    const ids = Array.from({ length: count }, (_, i) => TickTimers.setTimeout(() => done++, (i * 7919) % 1500));
    for (const id of ids.filter((_, i) => i % 10 === 0)) TickTimers.clearTimeout(id);
    TickTimers.process(100_000);
    expect(done).toBe(count * 0.9);
    expect(performance.now() - startedAt).toBeLessThan(10_000);
}, 60_000);
