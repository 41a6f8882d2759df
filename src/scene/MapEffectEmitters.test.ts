import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { EffectManager } from '../effects/EffectManager';
import { MapEffectEmitters } from './MapEffectEmitters';

interface Shown {
    readonly effectId: unknown;
    readonly ownerAID: unknown;
}

const TORCH = 47;
const SMOKE = 44;

let alive: Shown[] = [];

beforeEach(() => {
    alive = [];
    vi.spyOn(EffectManager, 'spam').mockImplementation((request) => {
        if (request) alive.push({ effectId: request.effectId, ownerAID: request.ownerAID });
    });
    vi.spyOn(EffectManager, 'remove').mockImplementation((_, owner) => {
        alive = alive.filter(({ ownerAID }) => ownerAID !== owner);
    });
    MapEffectEmitters.add({ name: 'torch', pos: [0, 0, 0], id: TORCH });
    MapEffectEmitters.add({ name: 'smoke', pos: [30, 0, 0], id: SMOKE });
});
afterEach(() => {
    MapEffectEmitters.free();
    vi.restoreAllMocks();
});

test('effects live only while the player is near, and start anew with the map', () => {
    const walk = (x: number, height = 0) => {
        MapEffectEmitters.spam([x, 0, height], 1000);
        return alive.map(({ effectId }) => effectId);
    };
    expect([walk(4), walk(5.01), walk(24.99), walk(25), walk(24, 8), walk(24)]).toEqual([
        [TORCH],
        [TORCH, SMOKE],
        [TORCH, SMOKE],
        [SMOKE],
        [SMOKE],
        [SMOKE, TORCH],
    ]);
    alive = [];
    expect(walk(24)).toEqual([]);
    MapEffectEmitters.restart();
    expect(walk(24)).toEqual([TORCH, SMOKE]);
});

test.each(['', 'torch'])('spots that share the name "%s" come and go each by itself', (name) => {
    MapEffectEmitters.free();
    for (const [id, x] of [0, 30, 60].entries()) MapEffectEmitters.add({ name, pos: [x, 0, 0], id });
    const shownAt = (x: number) => {
        MapEffectEmitters.spam([x, 0, 0], 1000);
        return alive.map(({ effectId }) => effectId);
    };
    expect([shownAt(15), shownAt(28), shownAt(45)]).toEqual([[0, 1], [1], [1, 2]]);
});
