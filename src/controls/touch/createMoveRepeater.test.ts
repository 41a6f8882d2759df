import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createMoveRepeater } from './createMoveRepeater';

beforeEach(() => {
    vi.useFakeTimers({ now: 0 });
});
afterEach(() => {
    vi.useRealTimers();
});

const turned = (degrees: number) => [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)] as const;

function record(isBlocked = () => false) {
    const calls: string[] = [];
    const at = () => Math.round(performance.now());
    const repeater = createMoveRepeater({
        sendMove: (x, y) => calls.push(`${Math.round((Math.atan2(y, x) * 180) / Math.PI)}° at ${at()}`),
        sendStop: () => calls.push(`stop at ${at()}`),
        onStart: () => calls.push('start'),
        blocked: isBlocked,
    });
    return { calls, repeater };
}

test('a held direction is repeated 30 times a second, and a change of direction is sent sooner', () => {
    const { calls, repeater } = record();
    repeater.update(...turned(0));
    vi.advanceTimersByTime(40);
    repeater.update(...turned(3));
    vi.advanceTimersByTime(5);
    repeater.update(...turned(8));
    vi.advanceTimersByTime(30);
    repeater.update(...turned(40));
    repeater.update(0, 0);
    repeater.update(0, 0);
    vi.advanceTimersByTime(100);
    expect(calls).toEqual(['start', '0° at 0', '0° at 33', '8° at 49', '40° at 75', 'stop at 75']);
});

test('a held direction that is blocked stops the walk once, and goes on by itself while it is held', () => {
    let isBlocked = false;
    const { calls, repeater } = record(() => isBlocked);
    repeater.update(...turned(0));
    isBlocked = true;
    vi.advanceTimersByTime(150);
    repeater.update(...turned(90));
    expect(calls.splice(0)).toEqual(['start', '0° at 0', 'stop at 33']);
    isBlocked = false;
    vi.advanceTimersByTime(40);
    expect(calls.splice(0)).toEqual(['start', '90° at 183']);

    isBlocked = true;
    vi.advanceTimersByTime(50);
    repeater.update(0, 0);
    isBlocked = false;
    vi.advanceTimersByTime(100);
    expect(calls).toEqual(['stop at 216']);
});
