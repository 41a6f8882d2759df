/*
 * Checks how landing drops create and enlarge puddles, with a fixed random number that makes each
 * outcome certain.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { RainPuddles } from './RainPuddles';

const NOW = 1_800_000_000_000;

afterEach(() => void vi.restoreAllMocks());

test('drops start puddles far apart and let those that they hit grow, up to a limit', () => {
    const chance = vi.spyOn(Math, 'random').mockReturnValue(0.06);
    const puddles = new RainPuddles();
    puddles.update(0, 0, 0, NOW);
    expect(puddles.count).toBe(0);
    chance.mockReturnValue(0.05);
    // These drops hit the first drop's puddle, or land so near that it grows.
    for (const x of [0, 1.4, 7.5]) puddles.update(x, 0, 0, NOW);
    expect(puddles.count).toBe(1);
    // Places 8 cells apart have a squared distance of 64, beyond the neighbour limit of 57.5, so
    // 700 drops start enough puddles to reach the maximum.
    for (let i = 0; i < 700; i++) puddles.update((i % 30) * 8, Math.floor(i / 30) * 8, 0, NOW);
    expect(puddles.count).toBe(600);
});
