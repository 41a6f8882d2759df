import { GraphicsDevice } from '../gl/GraphicsDevice';
import { type ErrorListener, type LoadListener, MemoryItem } from './MemoryItem';
import { releaseImage } from './releaseImage';

const SMALL_DEVICE_GIGABYTES = 4;
const SMALL_DEVICE_IDLE_MS = 15_000;
const IDLE_MS = 30_000;
const BETWEEN_PASSES_MS = 5_000;

const SLICE_FILES = 5;
const SLICE_MS = 4;
const SLICE_TIMEOUT_MS = 2_000;
const SLICE_FALLBACK_MS = 50;

/** Textures and addresses that the page has created for a loaded file and must free with it. */
interface PageResources {
    readonly texture?: unknown;
    readonly frames?: readonly { readonly texture?: unknown }[];
    readonly layers?: readonly { readonly materials?: readonly unknown[] }[];
    readonly _atlasRelease?: () => void;
    isFreed?: boolean;
}

interface Pass {
    readonly gl: WebGL2RenderingContext | undefined;
    readonly startedAt: number;
    readonly threshold: number;
    readonly names: readonly string[];
    readonly removed: string[];
    position: number;
}

const entries = new Map<string, MemoryItem>();
let lastPassAt = 0;
let pass: Pass | undefined;

function idleLimitMs(): number {
    const { deviceMemory } = (globalThis.navigator ?? {}) as { deviceMemory?: number };
    return deviceMemory !== undefined && deviceMemory <= SMALL_DEVICE_GIGABYTES ? SMALL_DEVICE_IDLE_MS : IDLE_MS;
}

/** Whether the file has loaded or failed for good. A failed one that somebody still waits for counts as pending. */
const isSettled = (item: MemoryItem): boolean => item.complete && !item.isAwaited;
const isUnused = (item: MemoryItem, threshold: number): boolean => isSettled(item) && item.lastTimeUsed < threshold;

/** Runs a part of a task when the page is idle. `mayGoOn` tells it whether there is time for another file. */
function whenIdle(slice: (mayGoOn: () => boolean) => void): void {
    if (typeof requestIdleCallback === 'function') {
        const run = (deadline: IdleDeadline) => slice(() => deadline.didTimeout || deadline.timeRemaining() > 0);
        requestIdleCallback(run, { timeout: SLICE_TIMEOUT_MS });
    } else {
        setTimeout(() => slice(() => true), SLICE_FALLBACK_MS);
    }
}

function runSlice(current: Pass, mayGoOn: () => boolean): void {
    const endsAt = performance.now() + SLICE_MS;
    for (let handled = 0; handled < SLICE_FILES && current.position < current.names.length; handled++) {
        if (handled > 0 && (performance.now() >= endsAt || !mayGoOn())) break;
        const name = current.names[current.position++];
        const item = entries.get(name);
        if (item && isUnused(item, current.threshold)) {
            MemoryManager.remove(current.gl, name);
            current.removed.push(name);
        }
    }
    if (current.position < current.names.length) {
        whenIdle((goOn) => runSlice(current, goOn));
        return;
    }
    pass = undefined;
    lastPassAt = current.startedAt;
    if (current.removed.length > 0) {
        console.log(
            `%c[MemoryManager] - Removed ${current.removed.length} unused elements from memory.`,
            'color:#d35111',
            current.removed,
        );
    }
}

function deleteTextures(gl: WebGL2RenderingContext | undefined, textures: Iterable<unknown>): void {
    if (!gl) return;
    for (const texture of textures) {
        if (texture instanceof WebGLTexture && gl.isTexture(texture)) gl.deleteTexture(texture);
    }
}

function freeContent(gl: WebGL2RenderingContext | undefined, name: string, content: unknown): void {
    const loaded = content as PageResources;
    switch (name.slice(name.lastIndexOf('.') + 1).toLowerCase()) {
        case 'spr':
            deleteTextures(gl, loaded.frames?.map((frame) => frame.texture) ?? []);
            deleteTextures(gl, [loaded.texture]);
            loaded._atlasRelease?.();
            break;
        case 'pal':
            deleteTextures(gl, [loaded.texture]);
            break;
        case 'str':
            deleteTextures(gl, loaded.layers?.flatMap((layer) => layer.materials ?? []) ?? []);
            loaded.isFreed = true;
            break;
        default:
            releaseImage(content);
    }
}

function findOrAdd(name: string): MemoryItem {
    let item = entries.get(name);
    if (!item) {
        item = new MemoryItem();
        entries.set(name, item);
    }
    return item;
}

/** The cache of loaded game files. It owns their textures and "blob:" addresses, and frees them with the file. */
export const MemoryManager = {
    /**
     * Returns the file's data, or undefined while it is pending, and adds the listeners. With an error listener, a
     * failure ends the request. Without one, the file is still passed on if it arrives later.
     */
    get(name: string, onload?: LoadListener, onerror?: ErrorListener): unknown {
        const item = findOrAdd(name);
        if (onload && onerror) item.addEventListener('load', onload);
        else if (onload) item.waitFor(onload);
        if (onerror) item.addEventListener('error', onerror);
        return item.data;
    },

    /** Whether the file has to be requested: it is new, or its last failure is old enough. */
    isDue(name: string): boolean {
        const item = entries.get(name);
        return !item || item.forgetFailure();
    },

    /** Whether somebody still waits for the file after a failure. */
    isAwaited: (name: string): boolean => entries.get(name)?.isAwaited ?? false,

    /** The pause before a file is requested again after a failed connection; undefined for all other files. */
    getRetryDelayMs: (name: string): number | undefined => entries.get(name)?.retryDelayMs,

    exist(name: string): boolean {
        return entries.has(name);
    },

    set(name: string, data: unknown, error?: string | null, isLost?: boolean): void {
        const hasFailed = Boolean(error) || data === undefined || data === null || data === '';
        // A file that was removed while pending and then requested again gets two answers. A second answer that failed
        // is ignored; otherwise it replaces the first.
        if (entries.get(name)?.peek()) {
            if (hasFailed) return;
            MemoryManager.remove(GraphicsDevice.gl, name);
        }
        const item = findOrAdd(name);
        if (hasFailed) item.onerror(error, isLost);
        else item.onload(data);
    },

    /** Frees, in idle time, the files that nobody has used for a while. */
    clean(gl: WebGL2RenderingContext | undefined, now: number): void {
        if (pass || now - lastPassAt < BETWEEN_PASSES_MS) return;
        const threshold = now - idleLimitMs();
        const names: string[] = [];
        for (const [name, item] of entries) {
            if (isUnused(item, threshold)) names.push(name);
        }
        if (names.length === 0) {
            lastPassAt = now;
            return;
        }
        const started: Pass = { gl, startedAt: now, threshold, names, removed: [], position: 0 };
        pass = started;
        whenIdle((mayGoOn) => runSlice(started, mayGoOn));
    },

    /** Frees at once every complete file whose name matches. */
    forceClean(gl?: WebGL2RenderingContext, pattern?: RegExp): void {
        const isFreed = (name: string) => isSettled(findOrAdd(name));
        const names = (pattern ? MemoryManager.search(pattern) : [...entries.keys()]).filter(isFreed);
        for (const name of names) MemoryManager.remove(gl, name);
        console.log(`[MemoryManager] - Removed ${names.length} elements from memory.`, names);
    },

    remove(gl: WebGL2RenderingContext | undefined, name: string): void {
        const item = entries.get(name);
        if (!item) return;
        entries.delete(name);
        const content = item.peek();
        if (content) freeContent(gl, name, content);
    },

    /** The names of all files in the cache that match. */
    search(pattern: RegExp): string[] {
        return [...entries.keys()].filter((name) => name.search(pattern) >= 0);
    },
};
