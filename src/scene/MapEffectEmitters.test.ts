import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { EffectManager } from '../effects/EffectManager';
import { MapEffectEmitters } from './MapEffectEmitters';

let alive: (number | string)[] = [];

beforeEach(() => {
    alive = [];
    vi.spyOn(EffectManager, 'spam').mockImplementation((request) => alive.push(request?.ownerAID ?? ''));
    vi.spyOn(EffectManager, 'remove').mockImplementation((_, owner) => {
        alive = alive.filter((other) => other !== owner);
    });
    MapEffectEmitters.add({ name: 'torch', pos: [0, 0, 0], id: 47 });
    MapEffectEmitters.add({ name: 'smoke', pos: [30, 0, 0], id: 44 });
});
afterEach(() => {
    MapEffectEmitters.free();
    vi.restoreAllMocks();
});

test('effects live only while the player is near, and start anew with the map', () => {
    const walk = (x: number, height = 0) => {
        MapEffectEmitters.spam([x, 0, height], 1000);
        return [...alive];
    };
    expect([walk(4), walk(5.01), walk(24.99), walk(25), walk(24, 8), walk(24)]).toEqual([
        ['torch'],
        ['torch', 'smoke'],
        ['torch', 'smoke'],
        ['smoke'],
        ['smoke'],
        ['smoke', 'torch'],
    ]);
    alive = [];
    expect(walk(24)).toEqual([]);
    MapEffectEmitters.restart();
    expect(walk(24)).toEqual(['torch', 'smoke']);
});
