/*
 * Replaces the store's `load` with a wrapper that notes when each request starts and how it ends,
 * then passes the result on unchanged. The notes live in this call's closure and are read through
 * a global function.
 */
import type { AssetStore } from './AssetStore';

const LISTED_LOADS = 30;

interface FinishedLoad {
    readonly filename: string;
    readonly ok: boolean;
    readonly error: string | null;
}

interface PendingLoad {
    readonly filename: string;
    readonly startedAt: number;
}

/** Keeps the latest loads of the file store, for a look from the debugger: `mobileAssetSnapshot()`. */
export function recordAssetLoads(store: Pick<typeof AssetStore, 'load'>): void {
    const pending = new Map<number, PendingLoad>();
    const recent: FinishedLoad[] = [];
    const load = store.load;
    let count = 0;

    store.load = (filename, callback, args) => {
        // A number identifies the load, because the same file may be requested again while its
        // first load is pending.
        const id = ++count;
        pending.set(id, { filename, startedAt: Date.now() });
        load(
            filename,
            (result, error) => {
                pending.delete(id);
                recent.push({ filename, ok: !!result, error: error ?? null });
                // One entry is added at a time, so removing one keeps the list at 30.
                if (recent.length > LISTED_LOADS) recent.shift();
                // Called last, so the load is already recorded if the callback throws or starts
                // another load.
                callback(result, error);
            },
            args,
        );
    };

    const mobileAssetSnapshot = () => ({
        pending: [...pending.values()].slice(-LISTED_LOADS).map(({ filename, startedAt }) => ({
            filename,
            seconds: Math.round((Date.now() - startedAt) / 1000),
        })),
        recent: [...recent],
    });
    Object.assign(globalThis, { mobileAssetSnapshot });
}
