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

const pending = new Set<PendingLoad>();
const recent: FinishedLoad[] = [];
let lastEndedAt = 0;

/** Lists a file as loading. Returns a function that lists it as finished. */
export function recordAssetLoad(filename: string): (result: unknown, error: string | null) => void {
    const load = { filename, startedAt: Date.now() };
    pending.add(load);
    return (result, error) => {
        pending.delete(load);
        lastEndedAt = Date.now();
        recent.push({ filename, ok: !!result, error });
        if (recent.length > LISTED_LOADS) recent.shift();
    };
}

/** The time since the last file was loaded; 0 while one is loading. */
export const getQuietMs = (): number => (pending.size > 0 ? 0 : Date.now() - lastEndedAt);

/** The latest files that were loaded, for debugging. */
export const mobileAssetSnapshot = () => ({
    pending: [...pending].slice(-LISTED_LOADS).map(({ filename, startedAt }) => ({
        filename,
        seconds: Math.round((Date.now() - startedAt) / 1000),
    })),
    recent: [...recent],
});
