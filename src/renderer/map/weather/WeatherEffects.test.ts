/*
 * Tests how weather starts, fades, resumes and ends, how particles are emitted, and how night
 * falls. The kinds of weather and the status effects are module-level state that outlives a test,
 * so the spans are ended after each one to reset them. Ticks are passed in by hand, and only the
 * night test needs fake timers.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { EFST_IDs } from '../../../db/tables/skills/EFST_IDs';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { createMapLight } from '../createMapLight';
import { mapState } from '../mapState';
import { CloudWeather } from './clouds/CloudWeather';
import { FireworksWeather } from './FireworksWeather';
import { LeavesWeather } from './LeavesWeather';
import { RainWeather } from './rain/RainWeather';
import { SnowWeather } from './SnowWeather';
import { WeatherEffects } from './WeatherEffects';
import { WeatherInstance, type WeatherRequest } from './WeatherInstance';

/**
 * Must not be 0, because a start tick of 0 is replaced by the stage's current tick.
 */
const NOW = 1_800_000_000_000;
/**
 * Fireworks are left out because their fade time is 0: stopping them removes the instance at once,
 * so there is nothing to resume.
 */
const KINDS = [
    { name: 'snow', kind: SnowWeather, fadeMs: 25_000 },
    { name: 'rain', kind: RainWeather, fadeMs: 25_000 },
    { name: 'leaves', kind: LeavesWeather, fadeMs: 25_000 },
    { name: 'clouds', kind: CloudWeather, fadeMs: 2000 },
];
const GL = {} as WebGL2RenderingContext;

/**
 * The end tick of -1 matters: stop changes only weather without a set end.
 */
const ask = (effectID: number): WeatherRequest => ({ Inst: { effectID, startTick: NOW, endTick: -1 }, Init: {} });

beforeEach(() => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => {
    spans.stay.end();
    vi.useRealTimers();
    vi.restoreAllMocks();
});

test.each(KINDS)(
    '$name fades out when it is stopped, comes back on request, and ends with its map',
    ({ kind, fadeMs }) => {
        const first = kind.startOrRestart(ask(1));
        kind.stop(0, NOW + 10);
        // The second stop must not postpone the end, which stays at NOW + 10 plus the fade time.
        kind.stop(0, NOW + 9999);
        expect([first.endTick, first.isStopping]).toEqual([NOW + 10 + fadeMs, true]);
        expect(kind.startOrRestart(ask(1))).toBe(first);
        expect([first.endTick, first.isStopping]).toEqual([-1, false]);

        // The end of the map removes the weather without fading, so the next request has to create
        // a new instance.
        spans.map.end();
        expect(kind.isActive()).toBeUndefined();
        expect(kind.startOrRestart(ask(1))).not.toBe(first);
    },
);

test('weather and blindness of one character are not there for the next one on the same map', () => {
    for (const { kind } of [...KINDS, { kind: FireworksWeather }]) kind.startOrRestart(ask(1));
    // parseStatus ignores a status while there is no entity.
    Session.Entity = {} as typeof Session.Entity;
    WeatherEffects.parseStatus(EFST_IDs.HEALTHSTATE_BLIND);
    spans.stay.end();
    // Without an entity, hasAnyActiveEffect skips the status effects, and the check below would
    // pass even if the blindness had remained.
    Session.Entity = {} as typeof Session.Entity;
    expect(WeatherEffects.hasAnyActiveEffect()).toBe(false);
    Session.Entity = undefined;
});

test('maple leaves replace cherry blossoms', () => {
    const blossoms = LeavesWeather.startOrRestart(ask(EffectIds.EF_SAKURA));
    expect(LeavesWeather.startOrRestart(ask(EffectIds.EF_MAPLE))).not.toBe(blossoms);
});

test('some maps have their own weather', () => {
    const enter = (worldFile: string) => {
        WeatherEffects.init(GL, worldFile);
        WeatherEffects.startMapflagEffect(worldFile);
        return WeatherEffects.hasAnyActiveEffect();
    };
    // This map has to come first, because the weather of the later ones stays active when the next
    // map is entered.
    expect(enter('prontera.rsw')).toBe(false);
    expect(enter('xmas.rsw')).toBe(true);
    expect(SnowWeather.isActive()).toBeDefined();
    // The snow is still running here, so the result of enter alone would prove nothing about the
    // clouds.
    expect(enter('einbroch.rsw') && CloudWeather.isActive()?.effectId).toBe(EffectIds.EF_CLOUD3);
});

test('after a long pause, particles that would already be gone are not created', () => {
    const ticks: number[] = [];
    class Drizzle extends WeatherInstance {
        render(_gl: WebGL2RenderingContext, tick: number): void {
            this.emitSteps(tick, 25, 100, (emitted) => ticks.push(emitted - NOW));
        }
        free(): void {}
    }
    const drizzle = new Drizzle(ask(1), NOW);
    for (const later of [60, 70, 80, 36_000_000]) drizzle.render(GL, NOW + later);
    // At 60, two steps are due and 10 ms are left over, so 70 adds nothing and 80 adds the step at
    // 50. After the pause, only the last 100 / 25 = 4 steps are emitted.
    expect(ticks).toEqual([0, 25, 50, 35_999_900, 35_999_925, 35_999_950, 35_999_975]);
});

test('at night red and green are half as bright, and the day restores the light of the map', () => {
    vi.useFakeTimers();
    const diffuse: [number, number, number] = [0.4, 0.8, 1];
    mapState.light = createMapLight({
        longitude: 45,
        latitude: 45,
        diffuse,
        ambient: [0, 0, 0],
        opacity: 1,
        direction: [0, 0, 0],
    });
    // A copy is needed: stepNight changes this array in place and takes the light's own diffuse
    // values as the goal for day.
    mapState.diffuse = [...diffuse];
    const light = () => mapState.light?.env.map((value) => Number(value.toFixed(2)));
    WeatherEffects.setNight(true);
    vi.advanceTimersByTime(100);
    // Repeats the request in the middle of the change, which replaces the running timer. Green
    // needs 60 steps of 8 ms in all to get from 0.8 to 0.5, while red is already below 0.5 and
    // stays.
    WeatherEffects.setNight(true);
    vi.advanceTimersByTime(2000);
    expect([light(), vi.getTimerCount()]).toEqual([[0.4, expect.closeTo(0.5, 1), 1], 0]);
    WeatherEffects.setNight(false);
    vi.advanceTimersByTime(2000);
    expect([light(), vi.getTimerCount()]).toEqual([[0.4, expect.closeTo(0.8, 1), 1], 0]);
    WeatherEffects.setNight(true);
    // Without a light, the next step reports that it is done, so the timer ends after 8 ms.
    mapState.light = null;
    vi.advanceTimersByTime(8);
    expect(vi.getTimerCount()).toBe(0);
});
