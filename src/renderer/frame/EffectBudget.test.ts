import { beforeEach, expect, test } from 'vitest';
import { EffectBudget } from './EffectBudget';

beforeEach(() => EffectBudget.reset());

const countAllowed = (requests: number, kind: string, owner: (request: number) => number, tick: number) =>
    Array.from({ length: requests }, (_, i) => EffectBudget.allow(kind, owner(i), tick)).filter(Boolean).length;

test('each owner has its own limit, which recovers with time', () => {
    expect(countAllowed(4, 'hit', () => 7, 1000)).toBe(3);
    expect(countAllowed(4, 'hit', () => 7, 1100)).toBe(3);
    expect(countAllowed(7, 'damage', () => 7, 1000)).toBe(6);
    expect(countAllowed(7, 'damage', () => 7, 1050)).toBe(3);
    expect(countAllowed(1, 'damage', () => 7, 900)).toBe(0);
    expect(EffectBudget.snapshot()).toEqual({ accepted: 15, skipped: 8, tracked: 2 });
});

test('all owners together have a limit for each kind of effect', () => {
    expect(countAllowed(13, 'hit', (i) => i, 1000)).toBe(12);
});

test('an owner who was replaced by 256 others starts with full limits', () => {
    countAllowed(3, 'hit', () => 0, 0);
    for (let owner = 1; owner <= 256; owner++) EffectBudget.allow('hit', owner, 0);
    expect(EffectBudget.snapshot().tracked).toBe(256);
    // After 50 ms, the first owner's old limit would allow only one effect. So three prove that its limit is new.
    expect(countAllowed(4, 'hit', () => 0, 50)).toBe(3);
});
