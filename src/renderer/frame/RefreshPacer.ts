const SAMPLES = 31;
/** A longer interval is a pause of the page and not one of the display. */
const LONGEST_INTERVAL_MS = 100;
const FEWEST_SAMPLES = 8;
/** A display measured up to this much faster than the limit still draws every refresh. */
const TOLERANCE = 1.01;
/** How far the measured rate must fall before fewer refreshes make a frame again. */
const HYSTERESIS = 0.9985;
/** Whole refreshes may miss the limit by this much before frames are paced by time. */
const SLOWEST_SHARE = 0.9;

const intervals = new Float32Array(SAMPLES);
const sorted = new Float32Array(SAMPLES);
let writeIndex = 0;
let sampleCount = 0;
let lastSampleTime = 0;
let cachedRefreshes = 0;
let cachedLimit = 0;

/** Measures the display's refresh rate and spreads the drawn frames evenly over its refreshes. */
export const RefreshPacer = {
    /** Takes the frame time of every refresh, drawn or not. */
    sample(time: number): void {
        const interval = time - lastSampleTime;
        lastSampleTime = time;
        if (interval <= 0 || interval > LONGEST_INTERVAL_MS) return;
        intervals[writeIndex] = interval;
        writeIndex = (writeIndex + 1) % SAMPLES;
        sampleCount = Math.min(sampleCount + 1, SAMPLES);
    },

    /** The mean of the middle half of the measured intervals; 0 while there are too few. */
    refreshInterval(): number {
        if (sampleCount < FEWEST_SAMPLES) return 0;
        sorted.fill(Infinity);
        for (let i = 0; i < sampleCount; i++) sorted[i] = intervals[i];
        sorted.sort();
        const skipped = Math.floor(sampleCount / 4);
        let sum = 0;
        for (let i = skipped; i < sampleCount - skipped; i++) sum += sorted[i];
        return sum / (sampleCount - 2 * skipped);
    },

    refreshesPerFrame(limit: number, intervalMs: number): number {
        const displayRate = 1000 / intervalMs;
        const refreshes = Math.max(1, Math.ceil(displayRate / (limit * TOLERANCE)));
        const isBorderline =
            limit === cachedLimit &&
            cachedRefreshes === refreshes + 1 &&
            displayRate / refreshes > limit * TOLERANCE * HYSTERESIS;
        return isBorderline ? cachedRefreshes : refreshes;
    },

    /** Whether whole refreshes come close enough to the limit. */
    canPace(limit: number, intervalMs: number): boolean {
        const refreshes = RefreshPacer.refreshesPerFrame(limit, intervalMs);
        return refreshes === 1 || 1000 / intervalMs / refreshes >= SLOWEST_SHARE * limit;
    },

    /** -1 when this refresh is to be skipped, else the time to remember as that of the last frame. */
    next(now: number, lastFrameTime: number, limit: number): number {
        const elapsed = now - lastFrameTime;
        const interval = RefreshPacer.refreshInterval();
        if (interval > 0) {
            cachedRefreshes = RefreshPacer.refreshesPerFrame(limit, interval);
            cachedLimit = limit;
        }
        if (interval === 0 || !RefreshPacer.canPace(limit, interval)) {
            const period = 1000 / limit;
            // A late frame keeps its place on the grid, or each delay would add up.
            return elapsed < period ? -1 : now - (elapsed % period);
        }
        return elapsed < (cachedRefreshes - 0.5) * interval ? -1 : now;
    },

    /** The frames per second that a limit leads to on this display. */
    targetRate(limit: number): number {
        const interval = RefreshPacer.refreshInterval();
        if (interval === 0) return Math.max(limit, 0);
        const displayRate = 1000 / interval;
        if (limit <= 0) return displayRate;
        return RefreshPacer.canPace(limit, interval)
            ? displayRate / RefreshPacer.refreshesPerFrame(limit, interval)
            : Math.min(limit, displayRate);
    },

    reset(): void {
        sampleCount = writeIndex = lastSampleTime = cachedRefreshes = cachedLimit = 0;
    },
};
