import { afterEach, expect, test, vi } from 'vitest';
import { cachePath, decodeCacheName } from './cachePath';
import { FileSystem } from './FileSystem';
import type { Sandbox } from './Sandbox';

const QUOTA = { used: 0, remaining: 100 };

afterEach(() => {
    vi.useRealTimers();
    FileSystem.openSandbox = undefined;
});

test.each([
    { path: 'game/a b.txt', cached: 'cache-v2/game/a b.txt' },
    { path: '100%.txt', cached: 'cache-v2/100%25.txt' },
    { path: '솔.txt', cached: 'cache-v2/%EC%86%94.txt' },
    { path: '😀', cached: 'cache-v2/%F0%9F%98%80' },
    { path: 'a\ud83d', cached: 'cache-v2/a%ud83d' },
])('$path is stored as $cached', ({ path, cached }) => {
    expect(cachePath(path)).toBe(cached);
    expect(decodeCacheName(cached)).toBe(`cache-v2/${path}`);
});

test('bytes that are no UTF-8 stay escaped', () => {
    expect(decodeCacheName('%EC%86 %41')).toBe('%EC%86 A');
});

test('when the browser refuses its sandbox, the chosen files can still be used', async () => {
    const events: string[] = [];
    FileSystem.openSandbox = () => Promise.reject(Object.assign(new Error(), { code: 22 }));
    FileSystem.bind('onerror', (name) => events.push(name));
    FileSystem.bind('onready', () => events.push('ready'));
    const file = new File(['x'], 'a+.txt');
    await FileSystem.init([{ file, path: 'game\\\\A+.txt' }], true, QUOTA);
    expect(events).toEqual(['QUOTA_EXCEEDED_ERR', 'ready']);
    expect(FileSystem.getFileSync('GAME\\a+.txt')).toBe(file);
    expect(FileSystem.search('A+.TXT')).toEqual([file]);
    expect(FileSystem.search('a')).toEqual([]);
});

test('a copy that fills the storage is reported and removed, and the chosen files are used', async () => {
    const stored = new Set<string>();
    const sandbox: Partial<Sandbox> = {
        listRoot: () => [...new Set([...stored].map((path) => path.split('/')[1]))],
        createFolder: (path) => void stored.add(path),
        writeFile: async (path) => {
            stored.add(path);
            if (path.endsWith('b.dpk')) throw Object.assign(new Error(), { code: 22 });
        },
        remove: (path) => {
            for (const each of stored) if (each.startsWith(path)) stored.delete(each);
        },
    };
    FileSystem.openSandbox = async () => sandbox as Sandbox;
    FileSystem.bind('onready', () => {});
    const ending = new Promise((resolve) => {
        FileSystem.bind('onerror', resolve);
        FileSystem.bind('onuploaded', () => resolve('uploaded'));
    });
    const files = ['a.dpk', 'b.dpk'].map((path) => ({ path, file: new File(['x'], path) }));
    await FileSystem.init(files, true, QUOTA);
    expect([await ending, [...stored]]).toEqual(['QUOTA_EXCEEDED_ERR', []]);
    expect(FileSystem.getFileSync('a.dpk')).toBe(files[0].file);
});

test('chosen files whose Korean names differ like upper and lower case are different files', async () => {
    const chosen = (path: string) => ({ path, file: new File([], path) });
    const [pine, number] = [chosen('data/¼Ö.txt'), chosen('data/¼ö.txt')];
    for (const files of [
        [pine, number],
        [number, pine],
    ]) {
        await FileSystem.init(files, false, QUOTA);
        expect(FileSystem.getFileSync('DATA\\¼Ö.txt')).toBe(pine.file);
        expect(FileSystem.getFileSync('data\\¼ö.TXT')).toBe(number.file);
    }
});

test('emptying the sandbox is tried three times', async () => {
    vi.useFakeTimers();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const removed: string[] = [];
    let faults = 4;
    const sandbox: Partial<Sandbox> = {
        listRoot: () => ['a', 'b'],
        remove: (path) => {
            if (faults-- > 0) throw new DOMException('', 'InvalidModificationError');
            removed.push(path);
        },
    };
    FileSystem.openSandbox = async () => sandbox as Sandbox;
    await FileSystem.init([], false, QUOTA);
    const cleanup = FileSystem.cleanup();
    await vi.runAllTimersAsync();
    await cleanup;
    expect(removed).toEqual(['/b']);
    expect(warn).toHaveBeenCalledTimes(1);
});
