import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeWav } from '../../../tools/sample-game/writers/writeWav';
import { clock } from '../../core/clock';
import { Client } from '../../core/files/Client';
import { Session } from '../../core/state/Session';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { getAudioContext } from './getAudioContext';
import { Sound } from './Sound';

const file = new Blob([writeWav(new Float32Array(110_250))], { type: 'audio/wav' });
const missing = new Set<string>();
let now = 0;
let starts: ReturnType<typeof vi.spyOn>;

beforeEach(async () => {
    await getAudioContext()?.resume();
    now += 100_000;
    vi.spyOn(clock, 'frameTime').mockImplementation(() => now);
    starts = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload, onerror) => {
        if (missing.has(name)) onerror?.('missing');
        else onload?.(URL.createObjectURL(file) as never);
        return undefined;
    });
});
afterEach(() => {
    Sound.stop();
    Sound.setVolume(0.5);
    missing.clear();
    vi.restoreAllMocks();
});

test('a file starts only once in 100 ms, and at most ten of its sounds play together', async () => {
    await Promise.all([Sound.play('hit.wav'), Sound.play('hit.wav')]);
    expect(starts).toHaveBeenCalledTimes(1);
    for (let i = 0; i < 12; i++) {
        now += 100;
        await Sound.play('hit.wav');
    }
    expect(starts).toHaveBeenCalledTimes(10);
    await Sound.play('other.wav');
    expect(starts).toHaveBeenCalledTimes(11);
    (starts.mock.contexts[0] as AudioBufferSourceNode).dispatchEvent(new Event('ended'));
    await Sound.play('hit.wav');
    expect(starts, 'one more after one has ended').toHaveBeenCalledTimes(12);
});

test('a stop cancels sounds that are still loading, but no sounds of other files', async () => {
    const plays = [Sound.play('a.wav'), Sound.play('b.wav')];
    Sound.stop('a.wav');
    await Promise.all(plays);
    expect(starts).toHaveBeenCalledTimes(1);
    const late = Sound.play('c.wav');
    Sound.stop();
    await late;
    expect(starts).toHaveBeenCalledTimes(1);
});

test('a file that could not be loaded is tried again', async () => {
    missing.add('data/wav/late.wav');
    await Sound.play('late.wav');
    missing.clear();
    await Sound.play('late.wav');
    expect(starts).toHaveBeenCalledTimes(1);
});

test('a new volume applies to sounds that are playing, and is at most 1', async () => {
    const gains: GainNode[] = [];
    const createGain = AudioContext.prototype.createGain;
    vi.spyOn(AudioContext.prototype, 'createGain').mockImplementation(function (this: AudioContext) {
        const gain = createGain.call(this);
        gains.push(gain);
        return gain;
    });
    await Sound.play('a.wav', 0.5);
    await Sound.play('b.wav', Number.NaN);
    expect(gains.map(({ gain }) => gain.value)).toEqual([0.25, 0.5]);
    Sound.setVolume(1.5);
    expect(Sound.volume).toBe(1);
    expect(gains.map(({ gain }) => gain.value)).toEqual([0.5, 1]);
    // The intro screen changes the volume in the preferences, without `setVolume`.
    AudioPreferences.Sound.volume = 0.25;
    await Sound.play('c.wav');
    expect(gains[2].gain.value).toBe(0.25);
});

test.each([
    [0, 0.96875],
    [1, 0.99],
    [10.9, 0.61875],
    [40, 0.1],
])('at %f cells from the player a sound has the volume %f', (distance, volume) => {
    const play = vi.spyOn(Sound, 'play').mockResolvedValue();
    Session.Entity = { GID: 1, position: [5, 5, 90] };
    Sound.playPosition('hit.wav', [5, 5 + distance, 0]);
    Session.Entity = undefined;
    expect(play.mock.calls[0][1]).toBeCloseTo(volume, 6);
});
