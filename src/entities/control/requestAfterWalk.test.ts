import { expect, test, vi } from 'vitest';
import { TickTimers } from '../../renderer/frame/TickTimers';
import type { Entity } from '../Entity';
import { onceArrived } from './requestAfterWalk';

test.each([
    { name: 'goes on', next: { total: 12 } },
    { name: 'has ended as well', next: { arrival: [4, 3] } },
])('an errand waits for its own walk when an earlier one has ended first, and another one $name', ({ next }) => {
    const ask = vi.fn();
    TickTimers.process(0);
    const walk = { arrival: [3, 3], total: 0 };
    onceArrived({ walk } as unknown as Entity, [9, 9], ask);
    Object.assign(walk, next);
    TickTimers.process(5000);
    expect(ask).not.toHaveBeenCalled();
});
