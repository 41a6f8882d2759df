/*
 * Runs `EffectManager` against a simulated clock and checks what it creates, draws and removes.
 * `spam` puts parts into the shared `EffectTable` and requests them, and a part made by `probe`
 * records its spawn data and hands a `Probe` to the manager. `frameAt` then moves the clock, runs
 * the timers and renders both passes, during which the probes log themselves in `drawn`. The
 * tables, the preferences and the manager are module-wide state, so the hook after each test puts
 * them back before the next one starts.
 */
import { mat4 } from 'gl-matrix';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Entity } from '../entities/Entity';
import { EntityManager } from '../entities/EntityManager';
import { GraphicsPreferences } from '../preferences/GraphicsPreferences';
import { MapPreferences } from '../preferences/MapPreferences';
import { Sound } from '../renderer/audio/Sound';
import { EffectBudget } from '../renderer/frame/EffectBudget';
import { Renderer } from '../renderer/frame/Renderer';
import { TickTimers } from '../renderer/frame/TickTimers';
import { mapState } from '../renderer/map/mapState';
import { EffectManager } from './EffectManager';
import type { CommonPartFields, EffectPart, FuncPart, TrailPart } from './EffectPart';
import type { EffectIdList, EffectRequest, EffectSpawn } from './effectTypes';
import { EffectTable, setFoundEffect } from './table/EffectTable';
import { ItemEffectTable } from './table/ItemEffectTable';
import { SkillEffectTable } from './table/SkillEffectTable';

/**
 * Expected times are offsets from this tick, so the tables below can say 300 instead of a full
 * timestamp.
 */
const START = 1_700_000_000_000;
/** An empty object is enough as graphics context, since nothing in this file draws. */
const gl = {} as WebGL2RenderingContext;
/**
 * Copied while the module loads, before a test can replace an entry. The copies are shallow, so
 * tests should replace whole entries rather than change the parts inside them.
 */
const builtIn = { effects: { ...EffectTable }, skills: { ...SkillEffectTable }, items: { ...ItemEffectTable } };

let spawned: EffectSpawn[] = [];
let drawn: { id: number | string; isBefore: boolean }[] = [];
/**
 * Written by the loop in `frameAt` and read in `Probe.render`, which isn't told the pass it is
 * drawn in.
 */
let isBefore = false;

/** An effect that ends at its end tick, as the real ones do. */
class Probe {
    /**
     * The `boolean` annotation is needed: a readonly `true` would get the literal type `true`, and
     * `ProbeOfLoadingClass` could not override it with `false`.
     */
    static readonly ready: boolean = true;
    ready = true;
    needCleanUp = false;
    private readonly spawn: EffectSpawn;

    constructor(spawn: EffectSpawn) {
        this.spawn = spawn;
    }

    static beforeRender(): void {}
    static afterRender(): void {}

    render(_gl: WebGL2RenderingContext, tick: number): void {
        drawn.push({ id: this.spawn.Inst.effectID, isBefore });
        // The comparison is strict, so a probe still counts as running in a frame exactly at its
        // end tick. With an end at 100 it finishes in the frame at 101.
        this.needCleanUp = this.spawn.Inst.endTick < tick;
    }
}
class LoadingProbe extends Probe {
    override ready = false;
}
class ProbeOfLoadingClass extends Probe {
    static override readonly ready = false;
}

const probe = (fields: CommonPartFields = {}, Kind: typeof Probe = Probe): FuncPart => ({
    type: 'FUNC',
    // Has to be a method and not an arrow function, because the manager supplies `this`, through
    // which the part adds its effect.
    func(spawn) {
        // Recorded on creation, not on drawing, so `spawned` also holds copies whose start is
        // still in the future.
        spawned.push(spawn);
        this.add(new Kind(spawn), spawn);
    },
    ...fields,
});

function spam(parts: EffectPart | EffectPart[], request: EffectRequest = {}): void {
    const { effectId = 'probe' } = request;
    EffectTable[effectId] = [parts].flat();
    // The order of the spreads matters: a request may replace the default position, even with
    // null, while `effectId` comes last so that it matches the table entry just written.
    EffectManager.spam({ position: [1, 1, 0], ...request, effectId });
}

/** Draws a frame. Returns how many effects were drawn in it. */
function frameAt(ms: number): number {
    // The clock is set before the timers run, since a callback may read `Renderer.tick`, as the
    // sound test does.
    Renderer.tick = START + ms;
    TickTimers.process(Renderer.tick);
    drawn = [];
    // Assigns the module variable on purpose instead of declaring a new one, so the probes see the
    // current pass.
    for (isBefore of [true, false]) {
        EffectManager.render(gl, mat4.create(), mat4.create(), mapState.fog, Renderer.tick, isBefore);
    }
    return drawn.length;
}

const active = () => EffectManager.mobileStats().active;
const starts = () => spawned.map(({ Inst }) => Inst.startTick - START);

// The frame at 0 sets the clock to `START`, so a request without a start tick begins at offset 0.
beforeEach(() => {
    spawned = [];
    frameAt(0);
});
afterEach(() => {
    EffectManager.free(gl);
    EffectBudget.reset();
    TickTimers.free();
    // Restores entries that a test has overwritten, but leaves added ids such as `probe` in the
    // table. A test for an unknown id therefore needs one that no other test writes.
    Object.assign(EffectTable, builtIn.effects);
    Object.assign(SkillEffectTable, builtIn.skills);
    Object.assign(ItemEffectTable, builtIn.items);
    Object.assign(MapPreferences, { effect: true, mineffect: false });
    GraphicsPreferences.performanceMode = false;
    vi.restoreAllMocks();
});

// Zero copies counts as one, -1 means the maximum of 999, larger numbers are cut to 999, and -2
// gives none. Copies start 200 ms apart by default. `delayLate` does not move a first start, which
// stays at 300.
test.each<[CommonPartFields, number, number[]]>([
    [{}, 1, [0]],
    [{ duplicate: 0, delayStart: 300, delayLate: 50 }, 1, [300]],
    [{ duplicate: 3 }, 3, [0, 200, 400]],
    [{ duplicate: 3, timeBetweenDupli: 0 }, 3, [0, 0, 0]],
    [{ duplicate: -1, timeBetweenDupli: 1 }, 999, [0, 1, 2]],
    [{ duplicate: 5000, timeBetweenDupli: 1 }, 999, [0, 1, 2]],
    [{ duplicate: -2 }, 0, []],
])('how many copies show, and when they start, for a part with %o', (fields, count, firstStarts) => {
    spam(probe(fields));
    // No frame is drawn in between: the copies exist as soon as `spam` returns, including those
    // that start later.
    expect([active(), starts().slice(0, 3)]).toEqual([count, firstStarts]);
});

test('nothing shows for an unknown id, for a request without a place, or with effects switched off', () => {
    const play = vi.spyOn(Sound, 'playPosition').mockImplementation(() => {});
    // Plain objects inherit a `constructor` property, so a lookup that doesn't check for own keys
    // would find something under this id.
    EffectManager.spam({ effectId: 'constructor', position: [0, 0, 0] });
    spam(probe({ wav: 'hit' }), { position: null, ownerAID: 77 });
    MapPreferences.effect = false;
    spam(probe({ wav: 'hit' }));
    // Gives a sound that was wrongly scheduled the chance to play, as sounds wait for the timers
    // of a later frame.
    frameAt(10);
    expect([active(), play.mock.calls]).toEqual([0, []]);
});

test('the sound keeps to its own delay, and the picture to its start', () => {
    const heard: string[] = [];
    vi.spyOn(Sound, 'playPosition').mockImplementation((file) => heard.push(`${file} at ${Renderer.tick - START}`));
    // The equal bounds in `rand` make the number for `%d` certain, giving `hit2.wav`. The second
    // part has only a sound; its 290 ms are over by the frame at 299.
    spam([probe({ wav: 'hit%d', rand: [2, 2], delayStart: 300, duration: 500 }), { wav: 'late', delayWav: 290 }]);
    expect([1, 299, 300].map(frameAt)).toEqual([0, 0, 1]);
    expect(heard).toEqual(['hit2.wav at 1', 'late.wav at 299']);
});

test('a crowd shows only some of its hits, but every lasting effect', () => {
    // Of these 13 hits 12 are shown and one is skipped. The persistent effect after them is still
    // accepted, which brings the active count back to 13.
    for (let ownerAID = 1; ownerAID <= 13; ownerAID++) spam(probe(), { effectId: 3, ownerAID });
    spam(probe(), { effectId: 3, persistent: true });
    expect(EffectManager.mobileStats()).toMatchObject({ active: 13, budget: { skipped: 1 } });
});

test('an aura is drawn before the entities whatever its part says', () => {
    spam(probe({ renderBeforeEntities: false }), { effectId: 397 });
    spam(probe({ renderBeforeEntities: true }), { effectId: 'floor' });
    spam(probe());
    frameAt(1);
    expect(drawn.map((each) => `${each.id} ${each.isBefore}`)).toEqual(['397 true', 'floor true', 'probe false']);
});

test.each([
    ['far away', Probe, 25, false],
    ['beyond the view area of the performance mode', Probe, 15, true],
    ['without its picture', LoadingProbe, 1, false],
    ['of a class that is not ready', ProbeOfLoadingClass, 1, false],
])('an effect %s is not drawn, and goes when its time is over', (_, Kind, x, performanceMode) => {
    Object.assign(GraphicsPreferences, { performanceMode, viewArea: 14 });
    spam(probe({ duration: 100 }, Kind), { position: [x, 0, 0] });
    // The entries run from left to right, so each count belongs to the frame before it. These
    // probes are never rendered and cannot report their own end, so the manager has to go by the
    // end tick: kept at 100, gone at 101.
    expect([frameAt(100), active(), frameAt(101), active()]).toEqual([0, 1, 0, 0]);
});

// The next start is the end plus the delays: 500 - 300 gives a start every 200 ms, and 400 + 100 +
// 50 gives 550. With a pause, 300 + 500 is 800 and the start is expected at 810, the first frame
// after that. A repetition that would begin exactly at `repeatEnd` is not made.
test.each<[string, CommonPartFields, EffectRequest, number[]]>([
    ['back to back', { duration: 400 }, { persistent: true }, [0, 400, 800]],
    ['by its own wish, overlapping', { duration: 500, repeat: true, repeatDelay: -300 }, {}, [0, 200, 400, 600, 800]],
    ['after a pause', { duration: 300, repeatDelay: 500 }, { persistent: true }, [0, 810]],
    ['later and longer', { duration: 400, delayOffset: 100, delayLate: 50 }, { persistent: true }, [0, 550]],
    ['until its last tick', { duration: 400 }, { repeatEnd: START + 800 }, [0, 400]],
    ['never against its wish', { duration: 400, repeat: false }, { persistent: true }, [0]],
])('a part repeats %s', (_, fields, request, expected) => {
    spam(probe(fields), request);
    for (let ms = 10; ms <= 1000; ms += 10) frameAt(ms);
    expect(starts()).toEqual(expected);
});

// With no duration, adding the length to the start never gets closer to the current tick, so
// catching up by whole repetitions cannot work here.
test('an effect that ends at once repeats once a frame, and is seen in each', () => {
    spam(probe(), { persistent: true });
    frameAt(1);
    expect([frameAt(2), frameAt(3), frameAt(4), active()]).toEqual([1, 1, 1, 1]);
});

test('after a long pause, an effect skips the repetitions that nobody saw and is drawn at once', () => {
    spam(probe({ duration: 400 }), { persistent: true });
    // 3,600,100 / 400 is 9000.25, so the running repetition began at 9000 * 400 = 3,600,000. Two
    // are drawn: the first effect, which only now reports its end, and its successor.
    expect(frameAt(3_600_100)).toBe(2);
    expect(starts()).toEqual([0, 3_600_000]);
});

test('effects are removed by class, owner and ids, or left to end', () => {
    const left = (...filter: Parameters<typeof EffectManager.remove>) => {
        EffectManager.remove(...filter);
        return active();
    };
    for (const ownerAID of [1, 'torch']) {
        for (const effectId of [0, 7, 'nine']) spam(probe({ duration: 100 }), { effectId, ownerAID, persistent: true });
    }
    // An empty name and unknown numbers must not match every effect.
    expect([left(null, ''), left(null, 0), left(null, 2), left(LoadingProbe, 1)]).toEqual([6, 6, 6, 6]);
    // Id 0 is a real id and must filter like the others: it removes one of the six effects, not
    // everything of owner 1. The list then takes two more, and the last call one of the torch.
    expect([left(null, 1, 0), left(null, 1, [7, 'nine']), left(Probe, 'torch', 0)]).toEqual([5, 3, 2]);
    // Unlike `remove`, this lets the running effect finish. It is gone by the frame at 102, while
    // `nine` has repeated.
    EffectManager.endRepeat(null, 'torch', 7);
    frameAt(101);
    frameAt(102);
    expect(drawn.map(({ id }) => id)).toEqual(['nine']);
});

test('a part may remove effects while they are being drawn', () => {
    const replacing: FuncPart = {
        type: 'FUNC',
        duration: 100,
        func(spawn) {
            // Runs again during the frame at 101, when the repetition is due, and so takes the
            // finished effect out of the collection being drawn. The effect of owner 6 must not be
            // skipped because of that.
            this.remove(null, 5);
            this.add(new Probe(spawn), spawn);
        },
    };
    spam(replacing, { ownerAID: 5, persistent: true });
    spam(probe({ duration: 900 }), { effectId: 'other', ownerAID: 6 });
    frameAt(101);
    expect([frameAt(102), active()]).toEqual([2, 2]);
});

test('skills and items show their effects on the caster or on the target, as their tables say', () => {
    for (const id of ['target', 'more', 'caster']) EffectTable[id] = [probe()];
    // Without a caster the function gets nothing and picks `more`, and `effectIdOnCaster` has
    // nobody to appear on. With caster 20, the caster's effect swaps the two ids: owner 20, other
    // 10.
    SkillEffectTable[5] = { effectId: (caster) => (caster ? ['target', 'more'] : 'more'), effectIdOnCaster: 'caster' };
    ItemEffectTable[501] = { effectId: 'target', effectIdOnCaster: 'caster' };
    const position = [1, 1, 0];
    EffectManager.spamSkill(5, 10, position, null, 20);
    EffectManager.spamSkill(5, 11, position);
    EffectManager.spamSkill(-4, 12, position);
    EffectManager.spamItem(501, 13, position);
    expect(spawned.map(({ Init }) => [Init.effectId, Init.ownerAID, Init.otherAID])).toEqual([
        ['target', 10, 20],
        ['more', 10, 20],
        ['caster', 20, 10],
        ['more', 11, undefined],
        ['target', 13, undefined],
    ]);
});

test('a projectile arrives with the hit, or starts at once if no moment is given', () => {
    // The negative delay lets the arrow start 280 ms before the hit and end with it: 500 - 280 =
    // 220. Without a given moment that would lie in the past, so both parts move by 280, to 0 and
    // 280.
    const arrow = probe({ delayStart: -280, duration: 280 });
    spam([arrow, probe()], { startTick: START + 500 });
    spam([arrow, probe()]);
    expect(starts()).toEqual([220, 500, 0, 280]);
});

test('a projectile with a look of our own is timed by the moment of the hit, and one of the game by the start of the attack', () => {
    SkillEffectTable[5] = { beforeHitEffectId: 'ef_arrow_projectile' };
    SkillEffectTable[6] = { beforeHitEffectId: 'row' };
    // Both ids share the same parts, so only the id can cause the different timing.
    EffectTable.ef_arrow_projectile = EffectTable.row = [probe()];
    // `spamSkillBeforeHit` takes no position, so the entity has to provide one.
    vi.spyOn(EntityManager, 'get').mockReturnValue({ position: [1, 1, 0] } as unknown as Entity);
    for (const skill of [5, 6]) EffectManager.spamSkillBeforeHit(skill, 10, START + 200, 20, START + 600);
    expect(starts()).toEqual([600, 200]);
});

test('an effect has fewer copies while effects are reduced, and in a crowd', () => {
    const many = probe({ duplicate: 12, reducedDuplicate: 5, timeBetweenDupli: 0 });
    const countNew = () => {
        spawned = [];
        spam(many);
        return spawned.length;
    };
    expect(countNew()).toBe(12);
    MapPreferences.mineffect = true;
    expect(countNew()).toBe(5);
    MapPreferences.mineffect = false;
    // Only fills the scene: with these 400 copies active, the next request falls back to 5
    // although effects are no longer reduced. `free` empties the scene and brings back all 12.
    spam(probe({ duplicate: 400, timeBetweenDupli: 0 }));
    expect(countNew()).toBe(5);
    EffectManager.free(gl);
    expect(countNew()).toBe(12);
});

test('a skill without effect files shows one look of our own, and a skill with a file shows only that', () => {
    for (const id of [24, 31, 'quake']) EffectTable[id] = [probe()];
    const show = (effectId: EffectIdList) => {
        spawned = [];
        SkillEffectTable[5] = { effectId };
        EffectManager.spamSkill(5, 10, [1, 1, 0]);
        return spawned.map(({ Init }) => Init.effectId);
    };
    // Of the two numeric ids only the first is shown, while the named one is kept. Once
    // `mg_fireball` is registered as found, the numeric id gives way to it.
    expect(show([24, 31, 'quake'])).toEqual([24, 'quake']);
    setFoundEffect('mg_fireball', [probe()]);
    expect(show([24, 'quake', 'mg_fireball'])).toEqual(['quake', 'mg_fireball']);
});

const EIGHT_WAYS = [0, 45, 90, 135, 180, 225, 270, 315];

// Pieces lie 0.408 apart: the first trail runs from -10 to 0 and 2 beyond, and its 30th piece is
// at -10 + 29 * 0.408 = 1.832. In the last row the step is 0.816 and 30 pieces go each of eight
// ways around `position`; the last is 1 + 29 * 0.816 = 24.664 out at 315 degrees, or 17.44 on each
// axis.
test.each<[string, Partial<TrailPart>, number[], number, number[]]>([
    ['past its target', { stopAtTarget: true, overshoot: 2 }, [-10, 0, 0], 30, [1.832, 0]],
    ['from its owner', { stopAtTarget: true, sourceIsOwner: true }, [0, 1, 0], 3, [0, 0.816]],
    ['southward when it stands on its target', { stopAtTarget: true, overshoot: 1 }, [0, 0, 0], 3, [0, -0.816]],
    ['outward', { angles: EIGHT_WAYS, startOffset: 1, interval: 34, duration: 1000 }, [5, 5, 0], 240, [17.44, -17.44]],
])('a trail runs %s, however late its frames come', (_, fields, otherPosition, count, [x, y]) => {
    spam({ type: 'TRAIL', spawn: [probe()], ...fields }, { position: [0, 0, 0], otherPosition });
    // The uneven frames leave long gaps, so the trail must create the pieces due in between at
    // their proper places, not one per frame.
    for (const ms of [300, 999, 1000]) frameAt(ms);
    expect(spawned).toHaveLength(count);
    expect(spawned.at(-1)?.Inst.position).toEqual([expect.closeTo(x), expect.closeTo(y), expect.closeTo(0)]);
});

test('with reduced effects a trail leaves nothing', () => {
    // Has to be set before the request. Neither the pieces nor the trail itself may remain active.
    MapPreferences.mineffect = true;
    spam({ type: 'TRAIL', spawn: [probe()] });
    frameAt(100);
    expect([spawned, active()]).toEqual([[], 0]);
});
