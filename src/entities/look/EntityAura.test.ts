/*
 * Tests the aura and the drop glow against a fake effect system that keeps the ids of the effects
 * on show in a set. The fake and a stub entity read variables of the module, which the tests
 * change between calls of `load` and which are reset before each test.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { ConfigStore } from '../../core/state/ConfigStore';
import { MapPreferences } from '../../preferences/MapPreferences';
import type { Entity } from '../Entity';
import { type EffectSpawner, EntityAura } from './EntityAura';
import { EntityDropEffect } from './EntityDropEffect';

let shown = new Set<number>();
let isVisible = true;

const effects: EffectSpawner = {
    spam: ({ effectId }) => {
        // An id that is spawned while still on show fails the test, so repeated calls of `load`
        // also prove that nothing is spawned twice.
        expect(shown).not.toContain(effectId);
        shown.add(effectId);
    },
    remove: (_class, _owner, effectIds) => {
        for (const effectId of effectIds) shown.delete(effectId);
    },
};
const entity = { GID: 7, clevel: 99, position: [1, 2, 3], isVisible: () => isVisible } as unknown as Entity;

beforeEach(() => {
    shown = new Set();
    isVisible = true;
    entity.clevel = 99;
});
afterEach(() => {
    // Preferences and server settings are shared by the tests, so they are put back here.
    MapPreferences.aura = 1;
    ConfigStore.setServer({});
});

test('the aura follows preference, visibility and level', () => {
    const aura = new EntityAura(entity);
    const load = (change: () => void) => {
        change();
        aura.load(effects);
        return [...shown];
    };
    const setPreference = (value: number) => () => {
        MapPreferences.aura = value;
    };
    expect(load(setPreference(1))).toEqual([202]);
    // Effect 202 belongs to both forms of the aura, so this step passes only if the reduced one is
    // removed before the full one is spawned.
    expect(load(setPreference(2))).toEqual([200, 201, 202]);
    expect(load(setPreference(2))).toEqual([200, 201, 202]);
    expect(load(() => (isVisible = false))).toEqual([]);
    expect(load(() => (isVisible = true))).toEqual([200, 201, 202]);
    expect(load(() => (entity.clevel = 98))).toEqual([]);
    expect(load(() => (entity.clevel = 99))).toEqual([200, 201, 202]);
    expect(load(setPreference(0))).toEqual([]);
});

test('the level for an aura can be set for each server', () => {
    ConfigStore.setServer({ aura: { defaultLv: 175 } });
    const aura = new EntityAura(entity);
    entity.clevel = 174;
    aura.load(effects);
    expect(shown.size).toBe(0);
    entity.clevel = 175;
    aura.load(effects);
    expect(shown.size).toBe(1);
});

test('an item glows once, in a colour that exists', () => {
    const glow = new EntityDropEffect(entity);
    glow.load(effects, 6);
    // The table has six colours, 0 to 5, so 6 is the first without a glow.
    expect(shown.size).toBe(0);
    glow.load(effects, 0);
    glow.load(effects, 0);
    expect([...shown]).toEqual([1186]);
    glow.remove(effects);
    expect(shown.size).toBe(0);
});
