/*
 * Runs the rain with simulated frame times and counts the calls of the drop sound in each frame,
 * with the sound itself replaced by an empty function.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createTestView } from '../../../../../tools/testing/createTestView';
import { Session } from '../../../../core/state/Session';
import { EffectIds } from '../../../../db/tables/skills/EffectIds';
import { RainSound } from './RainSound';
import { RainWeather } from './RainWeather';

const FRAME_MS = 16;
const HOUR_MS = 3_600_000;

afterEach(() => {
    // `RainWeather` belongs to its module, so a running instance would outlive the test.
    RainWeather.isActive()?.free();
    Session.Entity = undefined;
    vi.restoreAllMocks();
});

test('every drop has its own sound, but drops from a long pause are silent', () => {
    const play = vi.spyOn(RainSound.prototype, 'triggerRainDropSound').mockImplementation(() => {});
    const { gl, fog, modelView } = createTestView(2);
    // Without an entity, rendering returns before any drop appears.
    Session.Entity = { GID: 1, position: [0, 0, 0] };
    let tick = 1_800_000_000_000;
    RainWeather.startOrRestart({ Inst: { effectID: EffectIds.EF_RAIN, startTick: tick }, Init: {} });
    const countInFrame = (elapsedMs: number) => {
        play.mockClear();
        tick += elapsedMs;
        RainWeather.renderAll(gl, modelView, modelView, fog, tick);
        return play.mock.calls.length;
    };
    // The 500 frames cover 8 seconds, well over the 3 seconds in which even the slowest drop
    // lands.
    const heard = Array.from({ length: 500 }, () => countInFrame(FRAME_MS));
    expect(Math.max(...heard)).toBeLessThan(12);
    expect(heard.reduce((sum, count) => sum + count)).toBeGreaterThan(100);
    // Drops that landed 220 ms or more before this frame are skipped, so an hour of rain isn't
    // heard at once.
    expect(countInFrame(HOUR_MS)).toBeLessThan(35);
});
