const SPAN_MS = 1000;
/** The first seconds on a map are slow because of loading, so they don't count for the lowest rate. */
const WARM_UP_MS = 5000;

/** Measures the frame rate once a second. */
export class FrameRateMeter {
    rate = 0;
    highest = 0;
    lowest = Number.POSITIVE_INFINITY;

    private startTick: number | undefined;
    private spanTick = 0;
    private frames = 0;

    /** Counts a frame. True once a second, when the rates are new. */
    update(tick: number): boolean {
        if (this.startTick === undefined) {
            this.startTick = tick;
            this.spanTick = tick;
            return false;
        }
        this.frames++;
        const spanMs = tick - this.spanTick;
        if (spanMs < SPAN_MS) return false;
        this.rate = Math.round((this.frames * 10_000) / spanMs) / 10;
        this.highest = Math.max(this.highest, this.rate);
        if (tick - this.startTick > WARM_UP_MS) this.lowest = Math.min(this.lowest, this.rate);
        this.spanTick = tick;
        this.frames = 0;
        return true;
    }

    /** Compares the rate with a target, or with the highest rate when there is no target. */
    grade(target: number): 'good' | 'warn' | 'bad' {
        const ratio = this.rate / (target || this.highest);
        if (ratio >= 0.7) return 'good';
        return ratio >= 0.4 ? 'warn' : 'bad';
    }
}
