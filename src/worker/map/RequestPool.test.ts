/*
 * Tests the order, retries and clean-up of `RequestPool`, and the order, progress and pauses of
 * `BatchLoader`, which takes its files from such a pool. `AssetStore.load` is replaced before each
 * test by a stub that notes the name in `started` and keeps the callback in `ends`. Nothing
 * finishes until a test calls `end`, so the test decides the order. Some tests put in a stub that
 * answers by itself; the real `load` is put back after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AssetStore, type LoadCallback } from '../store/AssetStore';
import { BatchLoader } from './BatchLoader';
import { RequestPool } from './RequestPool';

const { load } = AssetStore;
let started: string[] = [];
let ends = new Map<string, LoadCallback>();

beforeEach(() => {
    started = [];
    ends = new Map();
    AssetStore.load = (name, callback) => {
        started.push(name);
        ends.set(name, callback);
    };
});
afterEach(() => {
    AssetStore.load = load;
    vi.restoreAllMocks();
});

const end = (name: string, result: unknown = name) => ends.get(name)!(result, null);

test('files that are needed now are loaded before those that were requested ahead', async () => {
    const pool = new RequestPool(1);
    // With a limit of 1, only "a" starts here. The second "c" finds the entry of the first and
    // adds no load.
    for (const name of ['a', 'b', 'c', 'c']) pool.request(name);
    const taken = pool.take('c');
    pool.take('d');
    // Each `end` starts the next file before it returns, so the callback of the next name is there
    // in time.
    for (const name of ['a', 'c', 'd', 'b']) end(name);
    expect(started).toEqual(['a', 'c', 'd', 'b']);
    expect(await taken).toBe('c');
    expect(await pool.take('b')).toBe('b');
});

test.each([
    { name: 'a lost file arrives when it is requested again', losses: 30, tries: 31, data: 'picture' },
    { name: 'a file that stays lost is given up', losses: Infinity, tries: 121, data: null },
    { name: 'a file that does not exist is requested once', losses: 0, tries: 1, data: null },
])('for the files of a map, $name', async ({ losses, tries, data }) => {
    vi.useFakeTimers();
    let count = 0;
    AssetStore.load = (_name, callback) => {
        const isLost = count++ < losses;
        callback(isLost ? null : data, 'no file', isLost);
    };
    const pool = new RequestPool(1);
    const [taken, next] = [pool.take('a'), pool.take('b')];
    await vi.advanceTimersByTimeAsync(600_000);
    vi.useRealTimers();
    expect([await taken, await next]).toEqual([data, data]);
    // The first file has used up the waiting time, so the next one is tried only once.
    expect(count).toBe(tries + 1);
});

test('closing stops new requests and frees the addresses that nobody took', async () => {
    const revoke = vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
    const pool = new RequestPool(3);
    for (const name of ['done', 'taken', 'late', 'waiting']) pool.request(name);
    end('done', 'blob:done');
    end('taken', 'blob:taken');
    expect(await pool.take('taken')).toBe('blob:taken');
    pool.close();
    // This file was still loading when the pool closed, so it can be freed only now. "taken" isn't
    // freed, since it belongs to the caller.
    end('late', 'blob:late');
    expect(await pool.request('other')).toBeNull();
    expect(revoke.mock.calls.flat()).toEqual(['blob:done', 'blob:late']);
    expect(started).not.toContain('other');
});

test('a list of files keeps its order, with an empty place for a file that failed', async () => {
    // File "0" is the slowest, so later files overtake it and the results must be put in place by
    // name.
    AssetStore.load = (name, callback) =>
        setTimeout(() => callback(name === '3' ? null : name, null), name === '0' ? 9 : 0);
    const names = Array.from({ length: 60 }, (_, i) => String(i));
    const batch = new BatchLoader(names, new RequestPool(6));
    const progress: number[] = [];
    batch.onprogress = (done) => progress.push(done);
    const results = await new Promise((resolve) => {
        batch.onload = resolve;
        batch.start();
    });
    expect(results).toEqual(names.map((name) => (name === '3' ? null : name)));
    expect(progress).toEqual(names.map((_, i) => i + 1));
});

test('an empty list of files ends at once', () => {
    const batch = new BatchLoader([], new RequestPool(6));
    batch.onload = vi.fn();
    batch.start();
    expect(batch.onload).toHaveBeenCalledWith([], []);
});

test('a list whose last file was requested during a pause waits for that file', async () => {
    vi.useFakeTimers();
    // The next file started after another one brings the count to 50 and so begins a pause. When
    // "a" ends, "g" is left for after the pause, but the end of "b" takes it at once. The timer
    // then finds an empty list, with six of seven files finished.
    BatchLoader.count = 49;
    const names = [...'abcdefg'];
    const batch = new BatchLoader(names, new RequestPool(7));
    batch.onload = vi.fn();
    batch.start();
    for (const name of names.slice(0, -1)) end(name);
    await vi.runAllTimersAsync();
    vi.useRealTimers();
    expect(started).toEqual(names);
    expect(batch.onload).not.toHaveBeenCalled();
    end('g');
    await expect.poll(() => batch.onload).toHaveBeenCalledExactlyOnceWith(names, names);
});
