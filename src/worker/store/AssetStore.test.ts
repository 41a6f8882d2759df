/*
 * Runs the asset store on files and archives made in memory, with `fetch` answering from a small
 * table. Most tests call `open`, which fills the file system, resets the store and opens the
 * archives, and then compare the text, address or error that a name gives. The store is static, so
 * what a test sets on it lasts until the next `open` or the cleanup after the test. The tests of
 * the index itself import a fresh reader instead, because a loaded index outlives a test.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { writeDpk } from '../../../tools/sample-game/writers/writeDpk';
import { createMemoryFile, installFileReaderSync } from '../../../tools/syncFile';
import type { RawFile } from '../../core/files/ThreadMessages';
import { installArchiveReaders } from '../archive/installArchiveReaders';
import { AssetStore } from './AssetStore';
import { FileSystem } from './FileSystem';
import { installPatchOverlay } from './installPatchOverlay';

/**
 * Two files of the index have no content here on purpose: `gone.bin` gives status 404, and `2.bin`
 * is a sound of which only the address is returned.
 */
const served: Record<string, string> = {
    '/asset-index.json': JSON.stringify({
        'data/shipped.txt': 'game-assets/1.bin',
        'data/wav/step.wav': 'game-assets/2.bin',
        'bgm/01.ogg': 'game-assets/3.bin',
        'data/gone.txt': 'game-assets/gone.bin',
    }),
    '/game-assets/1.bin': 'shipped',
    '/game-assets/3.bin': 'song',
    '/_mobile_patches/aa.bin': 'patched',
};

// Browsers offer FileReaderSync only in workers, so it has to be installed before the first
// archive is opened.
beforeAll(installFileReaderSync);
beforeEach(() => {
    vi.stubGlobal('fetch', async (address: string) => {
        const text = served[address];
        return new Response(text ?? '', { status: text === undefined ? 404 : 200 });
    });
});
afterEach(() => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    // `clean` resets only the archives and the sources, so parsers and callbacks would otherwise
    // stay for the next test.
    Object.assign(AssetStore, { parsers: {}, onGameFileError: () => {}, onGameFileLoaded: () => {} });
});

const archive = (files: Record<string, string>) =>
    writeDpk(new Map(Object.entries(files).map(([name, text]) => [name, new TextEncoder().encode(text)])));

/** Offers files by their paths, opens the archives among them and returns the names of those that were opened. */
function open(files: Record<string, Uint8Array>, archives: string | string[] = 'DATA.INI'): string[] {
    const chosen = Object.entries(files).map(([path, bytes]) => ({
        path,
        file: createMemoryFile(path.split('/').pop()!, bytes),
    }));
    // The order matters: `init` looks up archives among the files given here, and `clean` after
    // `init` would close them again. The readers come last because `clean` also replaces the list
    // of sources.
    FileSystem.init(chosen, false, { used: 0, remaining: 0 });
    AssetStore.clean();
    AssetStore.init(archives);
    const opened = AssetStore.gameFiles.map(({ file }) => file.name);
    installArchiveReaders(AssetStore);
    return opened;
}

/** Reads a file and returns its text, the address of a sound, or the error. */
const read = (name: string) =>
    new Promise<string>((resolve) => {
        const toText = (content: RawFile) =>
            typeof content === 'string' ? content : new TextDecoder().decode(content as ArrayBuffer);
        // An empty file is still a buffer and so gives an empty text. Only null leads to the
        // error.
        AssetStore.get(name, (content, error) => resolve(content ? toText(content) : error!));
    });

/**
 * An empty file has neither a result nor an error, so this gives null for it.
 */
const load = (name: string) =>
    new Promise((resolve) => AssetStore.load(name, (result, error) => resolve(result ?? error)));

const one = archive({ 'a.txt': '1' });
/**
 * The numbers count as numbers, so the order is 0, 2, 10. The entry without a name is skipped, and
 * `lost.dpk` is not among the files, which must not stop the others.
 */
const listFile = new TextEncoder().encode('[Data]\r\n2=main.dpk\r\n0=data.dpk\r\n7=\r\n10=lost.dpk');

/**
 * Without `archives`, `open` looks for DATA.INI. If there is no such file, all archives are opened
 * by size; if it exists but names nothing, its list is empty and none is opened. Names are
 * expected without their folders, as a file knows only the last part of its path.
 */
const openings: { name: string; files: Record<string, Uint8Array>; archives?: string | string[]; opened: string[] }[] =
    [
        {
            name: 'every archive, the smallest first, without a list',
            files: {
                'big.dpk': archive({ 'a.txt': 'a'.repeat(40), 'b.txt': '' }),
                'x/SMALL.DPK': one,
                'notes.txt': one,
            },
            opened: ['SMALL.DPK', 'big.dpk'],
        },
        {
            name: 'the archives in a list file, by their numbers',
            files: { 'game/data.ini': listFile, 'game/main.dpk': one, 'game/data.dpk': one, 'game/other.dpk': one },
            opened: ['data.dpk', 'main.dpk'],
        },
        {
            name: 'the archives in a list of names',
            files: { 'b.dpk': one, 'a.dpk': one, 'c.dpk': one },
            archives: ['c.dpk', 'B.dpk'],
            opened: ['c.dpk', 'b.dpk'],
        },
        {
            name: 'no archive for an empty list file',
            files: { 'DATA.INI': new Uint8Array(1), 'a.dpk': one },
            opened: [],
        },
    ];
test.each(openings)('opens $name', ({ files, archives, opened }) => {
    expect(open(files, archives)).toEqual(opened);
});

test('reports archives that are missing or broken and opens the others', () => {
    const errors: string[] = [];
    // This must be set before `open`, because the errors are reported while the archives are being
    // opened.
    AssetStore.onGameFileError = (name, message) => errors.push(`${name}: ${message}`);
    const files = { 'empty.dpk': new Uint8Array(), 'cut.dpk': one.slice(0, -5), 'good.dpk': one };
    expect(open(files, ['lost.dpk', 'empty.dpk', 'cut.dpk', 'good.dpk'])).toEqual(['good.dpk']);
    expect(errors).toEqual([
        'lost.dpk: The file is not among the chosen game files',
        'empty.dpk: Invalid DPK read bounds',
        'cut.dpk: Invalid DPK read bounds',
    ]);
});

test('searches the chosen files first, then the main archive, the other archives and the files of the app', async () => {
    const names = { 'a.txt': 'small', 'b.txt': 'small', 'data\\c.txt': 'small' };
    open({
        'small.dpk': archive(names),
        'main.dpk': archive({ ...names, 'a.txt': 'main', 'b.txt': 'main', 'more.txt': '' }),
        'A.txt': new TextEncoder().encode('chosen'),
    });
    // `a.txt` is in all three places and `b.txt` in both archives, so the text shows which source
    // came first. Spaces around a name, the kind of slash and upper case make no difference.
    expect(await read(' a.txt ')).toBe('chosen');
    expect(await read('b.txt')).toBe('main');
    expect(await read('data/C.txt')).toBe('small');
    expect(await read('data\\Shipped.txt')).toBe('shipped');
    expect(await read('data/wav/step.WAV')).toBe('/game-assets/2.bin');
    expect(await read('bgm\\01.ogg')).toBe('song');
    expect(await read('data\\gone.txt')).toBe('Unable to read bundled asset');
    // Objects inherit a member of this name, which must not pass for an entry of the index.
    expect(await read('constructor')).toBe('Missing game asset: constructor');
});

/**
 * The response begins with status 200, and only reading its body fails.
 */
const broken = new ReadableStream({ pull: (body) => body.error(new Error('cut off')) });
test.each([
    { name: 'no network', answer: () => Promise.reject(new Error('offline')), isLost: true },
    { name: 'a line that breaks off', answer: async () => new Response(broken), isLost: true },
    { name: 'a server that restarts', answer: async () => new Response('', { status: 503 }), isLost: true },
    { name: 'a server that lacks the file', answer: async () => new Response('', { status: 404 }), isLost: false },
])('distinguishes a failed connection from a missing file: $name', async ({ answer, isLost }) => {
    open({});
    expect(await read('data\\shipped.txt')).toBe('shipped'); // loads the index first
    // The network changes only now, so that the failure hits the file and not the index.
    vi.stubGlobal('fetch', answer);
    const ending = await new Promise((resolve) => AssetStore.load('data\\shipped.txt', (...end) => resolve(end)));
    expect(ending).toEqual([null, 'Unable to read bundled asset', isLost]);
});

test('requests the index of the shipped files again after a failed connection', async () => {
    // A fresh module has no index yet, whatever earlier tests have loaded.
    vi.resetModules();
    const { readBundledFile } = await import('./readBundledFile');
    const { fetch } = globalThis;
    vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
    // Both reads start before the connection has failed, and both must fail. If that failure were
    // kept, the read after the repair would fail as well.
    const reads = [readBundledFile('data/shipped.txt'), readBundledFile('data/other.txt')];
    for (const read of reads) await expect(read).rejects.toThrow('Unable to read bundled asset');
    vi.stubGlobal('fetch', fetch);
    expect(new TextDecoder().decode((await readBundledFile('data/shipped.txt')) as ArrayBuffer)).toBe('shipped');
});

test('the log names the index of the shipped files when that has a typing error', async () => {
    vi.resetModules();
    const { readBundledFile } = await import('./readBundledFile');
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    // The comma before the closing brace is not allowed in JSON.
    vi.stubGlobal('fetch', async () => new Response('{ "a.txt": "1.bin", }'));
    await expect(readBundledFile('a.txt')).rejects.toThrow('Unable to read bundled asset');
    expect(log).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/^\/asset-index\.json .*JSON/));
});

test('prefers the exact name in a later archive to a similar one in the first', async () => {
    // The names differ only in Ö and ö, so they are the same to a search that ignores case.
    const [pine, number] = ['data\\¼Ö.txt', 'data\\¼ö.txt'];
    open({ 'main.dpk': archive({ [number]: 'number' }), 'data.dpk': archive({ [pine]: 'pine' }) });
    expect(await read(pine)).toBe('pine');
    // Now the exact name is nowhere, and the similar one is accepted.
    open({ 'main.dpk': archive({ [number]: 'number' }) });
    expect(await read(pine)).toBe('number');
});

test('finds names that were read with one character for each byte', async () => {
    open({ 'data.dpk': archive({ 'data\\Š€.txt': 'found' }) });
    // In windows-1252 the bytes 8a and 80 are Š and €. Read with one character for each byte, they
    // become U+008A and U+0080, which must lead to the same entry.
    expect(await read('data\\\u008a\u0080.txt')).toBe('found');
});

test('searches the next archive when an entry cannot be read', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const broken = archive({ 'a.txt': 'main', 'data\\shipped.txt': 'main' });
    // Overwrites the 32 bytes from 46 to 77, a place that depends on the layout written by
    // `writeDpk`. The archive must still open, since the expected warning comes from reading an
    // entry.
    broken.fill(0x1f, 46, 78);
    open({ 'main.dpk': broken, 'data.dpk': archive({ 'a.txt': 'data' }) });
    expect(await read('a.txt')).toBe('data');
    expect(await read('data\\shipped.txt')).toBe('shipped');
    expect(warn).toHaveBeenCalledWith(
        'Skipping unreadable asset in main.dpk: a.txt (Archive entry could not be decoded)',
    );
});

test('installed patches replace the files of all other sources', async () => {
    open({
        'data.dpk': archive({ 'data\\a.txt': 'old', 'data\\Removed.txt': 'old', 'data\\b.txt': 'kept' }),
    });
    // Patches must be installed after `open`, which resets the sources. The served content
    // "patched" has 7 bytes, so size 7 is accepted and size 8 is incomplete. Nothing is served for
    // the hash `bb`, and null marks a removed file.
    installPatchOverlay(AssetStore, {
        'data/a.txt': { hash: 'aa', size: 7 },
        'data/new.txt': { hash: 'aa', size: 8 },
        'data/lost.txt': { hash: 'bb', size: 8 },
        'data/song.ogg': { hash: 'cc', size: 8 },
        'data/removed.txt': null,
    });
    expect(await read('data\\A.txt')).toBe('patched');
    expect(await read('data/b.txt')).toBe('kept');
    expect(await read('data/new.txt')).toBe('Patched resource is incomplete; open Patcher → Repair files');
    expect(await read('data/lost.txt')).toBe('Patched resource is missing; open Patcher → Repair files');
    expect(await read('data/song.ogg')).toBe('/_mobile_patches/cc.bin');
    expect(await read('data/removed.txt')).toBe('This resource was removed by a game update');
    // The search goes by the list of patches, so it also names the two files that cannot be read.
    // The removed file is left out, and `a.txt` appears once although two sources have it.
    expect(AssetStore.search(/data\\[^\0]+\.txt/gi)).toEqual([
        'data\\a.txt',
        'data\\b.txt',
        'data\\new.txt',
        'data\\lost.txt',
    ]);
});

test('parses a file by its extension', async () => {
    open({ 'data.dpk': archive({ 'a.TXT': 'text', 'b.bad': 'x', 'c.unknown': 'y', 'empty.txt': '' }) });
    // The parser for `bad` throws, and its message must arrive as the error of `load`. The key
    // `txt` also serves `a.TXT`, because extensions are compared in lower case.
    AssetStore.parsers = {
        txt: (bytes) => new TextDecoder().decode(bytes).toUpperCase(),
        bad: () => {
            throw new Error('BAD::load() - Incorrect header');
        },
    };
    expect(await load('a.TXT')).toBe('TEXT');
    expect(await load('b.bad')).toBe('BAD::load() - Incorrect header');
    expect(await load('c.unknown')).toEqual(new TextEncoder().encode('y').buffer);
    expect(await load('data/wav/step.wav')).toBe('/game-assets/2.bin');
    // The parser would turn no bytes into an empty text, so null shows that it isn't called.
    expect(await load('empty.txt')).toBeNull();
    expect(await load('')).toBe('undefined ?');
});
