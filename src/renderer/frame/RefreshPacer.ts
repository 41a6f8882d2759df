const SAMPLES = 31;
/** A longer interval is a pause of the page, and doesn't tell the display's rate. */
const LONGEST_INTERVAL_MS = 100;
const FEWEST_SAMPLES = 8;
/** A display that is faster than the limit by this factor still draws at every refresh. */
const TOLERANCE = 1.01;
/**
 * How far the measured rate must fall before frames are drawn at more refreshes again. This avoids constant changes.
 */
const HYSTERESIS = 0.9985;
/** If drawing at every n-th refresh gives less than this part of the limit, frames are timed by the clock instead. */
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
    /** Must be called at every refresh, whether a frame is drawn or not. */
    sample(time: number): void {
        const interval = time - lastSampleTime;
        lastSampleTime = time;
        if (interval <= 0 || interval > LONGEST_INTERVAL_MS) return;
        intervals[writeIndex] = interval;
        writeIndex = (writeIndex + 1) % SAMPLES;
        sampleCount = Math.min(sampleCount + 1, SAMPLES);
    },

    /**
     * The display's usual refresh interval: the mean of the middle half of all measured ones. 0 while there are too
     * few.
     */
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

    /** Whether drawing at every n-th refresh comes close enough to the limit. */
    canPace(limit: number, intervalMs: number): boolean {
        const refreshes = RefreshPacer.refreshesPerFrame(limit, intervalMs);
        return refreshes === 1 || 1000 / intervalMs / refreshes >= SLOWEST_SHARE * limit;
    },

    /** Decides about a refresh. Returns -1 to skip it, or else the time to keep as that of the last frame. */
    next(now: number, lastFrameTime: number, limit: number): number {
        const elapsed = now - lastFrameTime;
        const interval = RefreshPacer.refreshInterval();
        if (interval > 0) {
            cachedRefreshes = RefreshPacer.refreshesPerFrame(limit, interval);
            cachedLimit = limit;
        }
        if (interval === 0 || !RefreshPacer.canPace(limit, interval)) {
            const period = 1000 / limit;
            // The time is set back to when the frame was due. Otherwise, all delays would add up.
            return elapsed < period ? -1 : now - (elapsed % period);
        }
        return elapsed < (cachedRefreshes - 0.5) * interval ? -1 : now;
    },

    /** The frames per second that this display reaches with a limit. */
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
