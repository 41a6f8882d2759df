import { after } from '../../core/after';
import { releaseImage } from '../../core/files/releaseImage';
import { AssetStore, type LoadCallback } from '../store/AssetStore';

const PAUSE_MS = 1_000;
/**
 * Lost files are given up when no file at all has arrived for this long. Few servers wait longer for a silent player.
 */
const PATIENCE_MS = 120_000;

interface PoolEntry {
    readonly filename: string;
    done: boolean;
    /** Whether the result isn't wanted any more. */
    dropped: boolean;
    data: unknown;
    readonly promise: Promise<unknown>;
    readonly resolve: (data: unknown) => void;
}

function createEntry(filename: string): PoolEntry {
    let resolve: PoolEntry['resolve'] = () => {};
    const promise = new Promise<unknown>((settle) => {
        resolve = settle;
    });
    return { filename, done: false, dropped: false, data: null, promise, resolve };
}

/**
 * Loads files ahead of their use, a few at a time. Files that are needed now go first. A file that was lost because the
 * connection failed is requested again, because the map would lack it until the player leaves.
 */
export class RequestPool {
    readonly limit: number;
    running = 0;
    closed = false;
    /** Files that were loaded ahead and not used yet. */
    readonly files = new Map<string, PoolEntry>();
    private readonly needed: PoolEntry[] = [];
    private readonly early: PoolEntry[] = [];
    /** When the last file arrived or turned out not to exist. */
    private answeredAt = performance.now();

    constructor(limit: number) {
        this.limit = limit;
    }

    /** Loads a file ahead. The result, or null after a failure, stays here until `take` is called. */
    request(name: string): Promise<unknown> {
        if (this.closed) return Promise.resolve(null);
        const known = this.files.get(name);
        if (known) return known.promise;
        const entry = createEntry(name);
        this.files.set(name, entry);
        this.early.push(entry);
        this.run();
        return entry.promise;
    }

    /** Loads a file that is needed now, and gives up its result to the caller. */
    take(name: string): Promise<unknown> {
        const known = this.files.get(name);
        const entry = known ?? createEntry(name);
        this.files.delete(name);
        const waiting = this.early.indexOf(entry);
        if (waiting >= 0) this.early.splice(waiting, 1);
        if (!known || waiting >= 0) this.needed.push(entry);
        this.run();
        return entry.promise;
    }

    /** Stops starting files and frees the results that nobody took. */
    close(): void {
        this.closed = true;
        this.needed.length = 0;
        this.early.length = 0;
        for (const entry of this.files.values()) {
            entry.dropped = true;
            if (entry.done) releaseImage(entry.data);
        }
        this.files.clear();
    }

    private run(): void {
        while (!this.closed && this.running < this.limit) {
            const entry = this.needed.shift() ?? this.early.shift();
            if (!entry) return;
            this.running++;
            this.load(entry);
        }
    }

    private load(entry: PoolEntry): void {
        const onEnd: LoadCallback = (data, _error, isLost) => {
            if (!isLost) this.answeredAt = performance.now();
            const mayCome = isLost && !this.closed && performance.now() - this.answeredAt < PATIENCE_MS;
            if (mayCome) after(PAUSE_MS, () => this.load(entry));
            else this.finish(entry, data);
        };
        AssetStore.load(entry.filename, onEnd, { isTexture: true });
    }

    private finish(entry: PoolEntry, data: unknown): void {
        this.running--;
        entry.done = true;
        entry.data = data;
        if (entry.dropped) releaseImage(data);
        entry.resolve(data);
        this.run();
    }
}
