import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { clock } from '../../core/clock';
import { LatencyProbe } from './LatencyProbe';

let now = 0;
const frameTime = vi.spyOn(clock, 'frameTime').mockImplementation(() => now);
afterAll(() => frameTime.mockRestore());

beforeEach(() => {
    now = 1000;
    LatencyProbe.enabled = true;
    LatencyProbe.reset();
});

function walk(replyDelay: number): void {
    LatencyProbe.input();
    now += 5;
    LatencyProbe.sent(10, 20);
    now += replyDelay;
    LatencyProbe.reply(11, 20);
    LatencyProbe.reply(10, 20);
    now += 8;
    LatencyProbe.frame();
}

test('measures the time of a walk request from the joystick to the screen', () => {
    walk(40);
    now += 16;
    LatencyProbe.frame();
    const one = (value: number) => ({ count: 1, median: value, p95: value });
    expect(LatencyProbe.snapshot()).toEqual({ input: one(5), reply: one(40), present: one(8), frames: one(16) });
});

test('a reply after ten seconds is ignored', () => {
    walk(10_000);
    LatencyProbe.reply(10, 20);
    expect(LatencyProbe.snapshot()).toMatchObject({ reply: null, present: null, frames: null });
});

test('only the newest 600 values are used', () => {
    for (let i = 0; i < 701; i++) {
        now += i < 101 ? 500 : 10 + (i % 100) / 10;
        LatencyProbe.frame();
    }
    expect(LatencyProbe.snapshot().frames).toEqual({ count: 600, median: 15, p95: 19 });
});
