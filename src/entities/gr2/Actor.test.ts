/*
 * Gives an actor one action, updates it once at a later tick and compares the name, slot and
 * seconds it has settled on.
 */
import { expect, test } from 'vitest';
import { Actor } from './Actor';
import type { ActionName } from './modelCatalogue';

/**
 * Slot 4 has a duration of 0, which plays as one second: 'damage' still runs at 750 ms and is over
 * at 1500.
 */
const ALL = [2, 1, 1, 1, 0].map((duration) => ({ duration }));
const STAND_ONLY = ALL.slice(0, 1);

test.each<[ActionName, typeof ALL, number, [ActionName, slot: number, time: number]]>([
    ['stand', ALL, 2500, ['stand', 0, 0.5]],
    ['stand', [], 2500, ['stand', 0, 0.5]],
    ['move', ALL, 2250, ['move', 1, 0.25]],
    ['move', STAND_ONLY, 500, ['stand', -1, 0]],
    ['attack', ALL, 500, ['attack', 2, 0.5]],
    ['attack', ALL, 1000, ['stand', 0, 0]],
    ['attack', STAND_ONLY, 9000, ['attack', -1, 0]],
    ['dead', ALL, 9000, ['dead', 3, 1]],
    ['dead', STAND_ONLY, 500, ['dead', -1, 0]],
    ['damage', ALL, 750, ['damage', 4, 0.75]],
    ['damage', ALL, 1500, ['stand', 0, 0]],
])('%s, case %#', (name, animations, elapsedMs, expected) => {
    const actor = new Actor(0);
    actor.start(name, 7000);
    actor.update(animations, 7000 + elapsedMs);
    expect([actor.name, actor.animIndex, actor.t]).toEqual(expected);
});
