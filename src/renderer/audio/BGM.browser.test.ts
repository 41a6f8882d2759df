/*
 * Tests the music player on the browser's audio element. File loading is mocked: a request only
 * stores its callback, and `answer` runs it later, so a test decides in which order files arrive
 * between calls of play and stop. The player is shared by all tests, so each one ends by stopping
 * it, restoring the volume and dropping open requests.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeWav } from '../../../tools/sample-game/writers/writeWav';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { AudioPreferences } from '../../preferences/AudioPreferences';
import { BGM } from './BGM';

/** A sound file with twenty seconds of silence. */
const address = URL.createObjectURL(new Blob([writeWav(new Float32Array(220_500))], { type: 'audio/wav' }));
afterAll(() => URL.revokeObjectURL(address));

/** Functions that finish the loading of a file, by its name. */
const loads = new Map<string, () => void>();
const answer = async (name: string) => {
    loads.get(name)?.();
    // A file that arrives too late starts nothing, so a paused player is not waited for.
    if (!BGM.audio.paused) await expect.poll(() => BGM.audio.readyState).toBeGreaterThan(2);
};

beforeEach(() => {
    vi.spyOn(Client, 'loadFile').mockImplementation((name, onload) => {
        loads.set(name, () => onload?.(address as never));
        return undefined;
    });
});
afterEach(() => {
    BGM.stop();
    // The volume is written to the preferences, so 1.5 would otherwise carry over into the next
    // test.
    BGM.setVolume(0.5);
    loads.clear();
    vi.restoreAllMocks();
});

test.each([
    ['bgm\\12.mp3', 'BGM/12.mp3'],
    ['BGM\\Track_03.MP3', 'BGM/Track_03.MP3'],
    ['01.mp3', 'BGM/01.mp3'],
    ['bgm', undefined],
    ['', undefined],
])('the track %j is the file %s', (name, file) => {
    BGM.play(name);
    // A name that requests no file leaves the map empty, which makes the first key undefined.
    expect([...loads.keys()][0]).toBe(file);
});

test('a track continues where it was stopped, and another one starts from its beginning', async () => {
    BGM.play('a.mp3');
    await answer('BGM/a.mp3');
    // Seven seconds lie well within the silence; rounding down later allows for the moment that
    // has played since.
    BGM.audio.currentTime = 7;
    BGM.stop();
    expect(BGM.audio.paused).toBe(true);
    BGM.play('a.mp3');
    await answer('BGM/a.mp3');
    expect(Math.floor(BGM.audio.currentTime)).toBe(7);

    BGM.play('b.mp3');
    // The track is stopped before its file has arrived, so there is no position to continue from.
    BGM.stop();
    BGM.play('b.mp3');
    await answer('BGM/b.mp3');
    expect(Math.floor(BGM.audio.currentTime)).toBe(0);
});

test('when two tracks are loading, only the later one starts, and after a stop none', async () => {
    BGM.play('c.mp3');
    BGM.play('d.mp3');
    await answer('BGM/c.mp3');
    expect(BGM.audio.paused).toBe(true);
    BGM.stop();
    await answer('BGM/d.mp3');
    expect(BGM.audio.paused).toBe(true);
});

test('a track whose address could not be read is loaded again', async () => {
    const onError = vi.fn();
    BGM.audio.addEventListener('error', onError);
    BGM.play('lost.mp3');
    BGM.load('/lost.mp3');
    // The address is set once here, so the second error shows that the player tried again.
    await expect.poll(() => onError.mock.calls.length).toBe(2);
    BGM.audio.removeEventListener('error', onError);
});

test('a stored volume above 1 plays at full volume', async () => {
    BGM.setVolume(1.5);
    // The preference keeps 1.5, but a media element throws for a volume above 1, so it must get 1.
    expect(AudioPreferences.BGM.volume).toBe(1.5);
    BGM.play('e.mp3');
    await answer('BGM/e.mp3');
    expect([BGM.audio.volume, BGM.audio.paused]).toEqual([1, false]);
});

test('the file of a track that plays for a long time stays in the cache', async () => {
    BGM.play('f.mp3');
    await answer('BGM/f.mp3');
    MemoryManager.set('BGM/f.mp3', 'the track');
    MemoryManager.set('BGM/other.mp3', 'not in use');
    const later = Date.now() + 600_000;
    vi.spyOn(Date, 'now').mockReturnValue(later);
    vi.spyOn(console, 'log').mockImplementation(() => {});
    // The clock has to jump ten minutes before this event, so that the playing track counts as
    // used at the later time while the other file has grown old.
    BGM.audio.dispatchEvent(new Event('timeupdate'));
    MemoryManager.clean(undefined, later);
    await expect.poll(() => MemoryManager.exist('BGM/other.mp3')).toBe(false);
    expect(MemoryManager.exist('BGM/f.mp3')).toBe(true);
});
