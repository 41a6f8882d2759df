import { TextEncoding } from '../../../core/bytes/TextEncoding';
import { errorText } from '../../../core/errorText';
import { Client } from '../../../core/files/Client';
import { MemoryManager } from '../../../core/files/MemoryManager';
import { DBState } from '../../state/DBState';
import { isBinaryLub, isRemoteUrl, normalizeBuffer } from './luaPaths';

type Bytes = Uint8Array<ArrayBuffer>;
/** Returns the content of a game file or of a web address, or a promise of it. */
export type ContentLoader = (name: string) => unknown;

/** Where a Lua file comes from: the game's own files, or a web address. */
type Side = 'file' | 'remote';

const HTML_PROBE_BYTES = 256;
const HEADERS = { Accept: 'application/octet-stream, text/plain, */*' };

const loaded = new Map<string, Bytes>();
const inFlight = new Map<string, Promise<Bytes>>();
const missing = new Map<string, string>();
/** Files that count as missing because they are damaged. */
const damaged = new Set<string>();
/** How often `renew` was called for each source. If it was called during a load, the load's result isn't cached. */
const generations = { file: 0, remote: 0 };
let lastLoadFile: unknown;

const sideOf = (name: string): Side => (isRemoteUrl(name) ? 'remote' : 'file');

/** Reads from the page's file cache, without creating an entry. */
function readFromMemory(name: string): unknown {
    return MemoryManager.exist(name) && !damaged.has(name) ? MemoryManager.get(name) : undefined;
}

function forgetMissing(name: string): void {
    missing.delete(name);
    damaged.delete(name);
}

function keep(name: string, content: unknown): Bytes {
    const bytes = normalizeBuffer(content);
    loaded.set(name, bytes);
    forgetMissing(name);
    return bytes;
}

/** Reads a file and remembers its content, or why it failed. `lastResort` is the reason if the error has no text. */
function load(name: string, lastResort: string, read: () => Promise<Bytes>): Promise<Bytes> {
    const side = sideOf(name);
    const generation = generations[side];
    const run = async () => {
        try {
            const bytes = await read();
            return generation === generations[side] ? keep(name, bytes) : bytes;
        } catch (error) {
            const text = errorText(error) || lastResort;
            if (generation === generations[side]) missing.set(name, text);
            throw new Error(text);
        }
    };
    const promise = run().finally(() => {
        if (inFlight.get(name) === promise) inFlight.delete(name);
    });
    inFlight.set(name, promise);
    return promise;
}

async function readWithLoader(name: string, loader: ContentLoader): Promise<Bytes> {
    await undefined;
    const content = await loader(name);
    if (content === null || content === undefined) throw new Error(`VFS file not found: ${name}`);
    return normalizeBuffer(content);
}

function readFromClient(name: string): Promise<Bytes> {
    const cached = readFromMemory(name);
    if (cached !== undefined && cached !== null) return Promise.resolve(normalizeBuffer(cached));
    const generation = generations.file;
    return new Promise((resolve, reject) => {
        const onLoad = (content: unknown) => {
            // If the files' loader was replaced meanwhile, the old loader's file must not stay in the cache.
            if (generation !== generations.file) MemoryManager.remove(undefined, name);
            if (content === null || content === undefined) reject(new Error(`Empty VFS response for "${name}"`));
            else resolve(normalizeBuffer(content));
        };
        Client.loadFile(name, onLoad, (error) => {
            if (MemoryManager.getRetryDelayMs(name) !== undefined) DBState.lostFiles.add(name);
            reject(new Error(error ? errorText(error) : `File not found in VFS: ${name}`));
        });
    });
}

async function fetchContent(address: string): Promise<ArrayBuffer> {
    if (typeof fetch !== 'function') throw new Error(`Global fetch is not available to load URL: ${address}`);
    const response = await fetch(address, { headers: HEADERS });
    if (!response) throw new Error('HTTP Network error');
    if (!response.ok) throw new Error(`HTTP ${response.status} ${response.statusText}`.trim());
    return response.arrayBuffer();
}

async function readFromAddress(address: string, fetcher: ContentLoader): Promise<Bytes> {
    await undefined;
    const content = await fetcher(address);
    if (content === null || content === undefined) throw new Error(`Empty response from URL: ${address}`);
    const bytes = normalizeBuffer(content);
    if (!isBinaryLub(bytes)) {
        const start = TextEncoding.decode(bytes.subarray(0, HTML_PROBE_BYTES), 'utf-8').trimStart().toLowerCase();
        if (start.startsWith('<!doctype html') || start.startsWith('<html')) {
            throw new Error('Server returned HTML page instead of Lua/LUB module');
        }
    }
    return bytes;
}

/** The files from which Lua modules were loaded, shared by all machines. */
export const LuaModuleCache = {
    get: (name: string): Bytes | undefined => loaded.get(name),
    keep,
    failureOf: (name: string): string | undefined => missing.get(name),

    forgetMissing,

    /** Counts a damaged file as missing, so that the next file with this name is tried. */
    refuse(name: string, error: unknown): void {
        console.warn(`[LuaModuleLoader] "${name}" is damaged: ${errorText(error)}`);
        loaded.delete(name);
        missing.set(name, errorText(error));
        damaged.add(name);
    },

    /** Takes a file from the page's file cache. */
    takeFromMemory(name: string): Bytes | undefined {
        const content = readFromMemory(name);
        return content === undefined || content === null ? undefined : keep(name, content);
    },

    isInMemory: (name: string): boolean => loaded.has(name) || Boolean(readFromMemory(name)),

    /**
     * Forgets which Lua files could not be loaded from this source, so that they are requested again. Loaded files stay
     * in the cache. With `dropsLoads`, files that are still loading are requested again too.
     */
    renew(side: Side, dropsLoads = true): void {
        generations[side]++;
        for (const name of [...missing.keys()]) if (sideOf(name) === side) forgetMissing(name);
        if (!dropsLoads) return;
        for (const name of [...inFlight.keys()]) if (sideOf(name) === side) inFlight.delete(name);
    },

    clear(): void {
        loaded.clear();
        LuaModuleCache.renew('file');
        LuaModuleCache.renew('remote');
        lastLoadFile = Client.loadFile;
    },

    /** Makes missing files be requested again if another part of the client has replaced `Client.loadFile`. */
    syncClientLoaderState(): void {
        if (Client.loadFile === lastLoadFile) return;
        lastLoadFile = Client.loadFile;
        LuaModuleCache.renew('file');
    },

    /**
     * Loads a file, with `loader` instead of the usual function if it is given. `asksAgain` requests missing files
     * again.
     */
    async loadFile(name: string, loader: ContentLoader | undefined, asksAgain: boolean): Promise<Bytes> {
        LuaModuleCache.syncClientLoaderState();
        const known = loaded.get(name) ?? inFlight.get(name);
        if (known) return known;
        const failure = missing.get(name);
        if (failure !== undefined && !asksAgain && !readFromMemory(name)) throw new Error(failure);
        return load(name, 'VFS load failed', () => (loader ? readWithLoader(name, loader) : readFromClient(name)));
    },

    async loadAddress(address: string, fetcher: ContentLoader = fetchContent): Promise<Bytes> {
        const known = loaded.get(address) ?? inFlight.get(address);
        return known ?? load(address, 'Remote fetch failed', () => readFromAddress(address, fetcher));
    },
};
