import { afterEach, expect, test, vi } from 'vitest';
import { Sound } from '../renderer/audio/Sound';
import { AmbientSounds } from './AmbientSounds';

afterEach(() => {
    AmbientSounds.free();
    vi.restoreAllMocks();
});

test('a place sounds again and again while the player is near', () => {
    const play = vi.spyOn(Sound, 'playPosition').mockImplementation(() => {});
    const pos = [50, 50, 90];
    AmbientSounds.add({ file: 'brook.wav', pos, range: 10, cycle: 7, tick: 0 });
    const heard = [
        [39, 1000],
        [39.1, 1000],
        [39.1, 8000],
        [39.1, 8001],
        [61, 20_000],
    ].map(([x, tick]) => {
        play.mockClear();
        AmbientSounds.render([x, 50, 0], tick);
        return play.mock.calls.length;
    });
    expect(heard).toEqual([0, 1, 0, 1, 0]);
});
