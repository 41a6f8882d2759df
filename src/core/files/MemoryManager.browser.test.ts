/*
 * Exercises the file cache in a real browser: which files a cleaning removes, and which textures,
 * addresses and atlas places go with them. The cache is module state that all tests share, so each
 * test's files are removed afterwards. The time of the last cleaning stays, so a later test that
 * cleans must use a later time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebGL } from '../gl/WebGL';
import { MemoryManager } from './MemoryManager';

beforeEach(() => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
});
afterEach(() => {
    // Unlike `forceClean`, `remove` also drops pending files.
    for (const name of MemoryManager.search(/./)) MemoryManager.remove(undefined, name);
    vi.restoreAllMocks();
    Reflect.deleteProperty(navigator, 'deviceMemory');
});

/**
 * The own property hides the browser's value; it must be configurable, or the deletion after each
 * test would fail.
 */
const setDeviceMemory = (gigabytes: number) =>
    Object.defineProperty(navigator, 'deviceMemory', { value: gigabytes, configurable: true });

test('files that are unused for 20 seconds are freed on a small device but not on a large one', async () => {
    MemoryManager.set('data\\old.txt', 'text');
    MemoryManager.get('data\\pending.txt');
    // With 8 GB the limit is 30 s, so after 20 s the file is kept. With 4 GB it is 15 s, and 26 s
    // exceeds that. The second call also comes 6 s after the first, past the 5 s minimum between
    // passes.
    setDeviceMemory(8);
    MemoryManager.clean(undefined, Date.now() + 20_000);
    expect(MemoryManager.search(/./)).toEqual(['data\\old.txt', 'data\\pending.txt']);

    setDeviceMemory(4);
    MemoryManager.clean(undefined, Date.now() + 26_000);
    await expect.poll(() => MemoryManager.search(/./)).toEqual(['data\\pending.txt']);
});

test('a file that is used during a cleaning is kept', async () => {
    const names = Array.from({ length: 12 }, (_, i) => `data\\${i}.txt`);
    for (const name of names) MemoryManager.set(name, name);
    const now = Date.now() + 100_000;
    MemoryManager.clean(undefined, now);
    // Slices run only after this synchronous code, so the file is already listed for removal when
    // `get` renews its time of use. It survives because each slice checks again.
    vi.spyOn(Date, 'now').mockReturnValue(now);
    MemoryManager.get('data\\11.txt');
    await expect.poll(() => MemoryManager.search(/./)).toEqual(['data\\11.txt']);
});

test('textures and addresses of a file are freed with it', () => {
    const gl = WebGL.getContext(document.createElement('canvas'));
    const createTexture = () => {
        const texture = gl.createTexture();
        // `isTexture` is false for a texture that was never bound, so without this the final check
        // would prove nothing.
        gl.bindTexture(gl.TEXTURE_2D, texture);
        return texture;
    };
    const textures = Array.from({ length: 4 }, createTexture);
    const release = vi.fn();
    const revoke = vi.spyOn(URL, 'revokeObjectURL');
    MemoryManager.set('a.spr', { frames: [{ texture: textures[0] }], texture: textures[1], _atlasRelease: release });
    MemoryManager.set('a.PAL', { texture: textures[2] });
    MemoryManager.set('a.str', { layers: [{ materials: [undefined, textures[3]] }] });
    MemoryManager.set('a.jpg', 'blob:a');

    MemoryManager.forceClean(gl);
    expect(textures.map((texture) => gl.isTexture(texture))).toEqual([false, false, false, false]);
    expect(release).toHaveBeenCalledOnce();
    expect(revoke).toHaveBeenCalledWith('blob:a');
});

test('a file that was removed while pending and requested again keeps only its last answer', () => {
    const revoke = vi.spyOn(URL, 'revokeObjectURL');
    MemoryManager.get('a.wav');
    MemoryManager.remove(undefined, 'a.wav');
    MemoryManager.get('a.wav');
    // The second answer finds data in place, so the first is removed and its address revoked
    // before the new one is stored.
    MemoryManager.set('a.wav', 'blob:first');
    MemoryManager.set('a.wav', 'blob:second');
    expect(MemoryManager.get('a.wav')).toBe('blob:second');
    expect(revoke.mock.calls).toEqual([['blob:first']]);
});

test('without a graphics context, a sprite still frees its place in the atlas', () => {
    const release = vi.fn();
    MemoryManager.set('a.spr', { frames: [], _atlasRelease: release });
    MemoryManager.set('a.lua', 'text');
    MemoryManager.forceClean(undefined, /\.spr$/);
    expect(release).toHaveBeenCalledOnce();
    expect(MemoryManager.search(/./)).toEqual(['a.lua']);
});
