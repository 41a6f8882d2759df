/** The number of frames to keep: about ten minutes at 60 frames per second. */
const RING_SIZE = 36_000;
const HITCH_MS = 50;

interface FrameSummary {
    readonly avg: number;
    readonly p50: number;
    readonly p95: number;
    readonly p99: number;
    readonly max: number;
}

const round = (value: number, digits: number) => Number(value.toFixed(digits));

function summarize(values: Iterable<number>): FrameSummary {
    const sorted = Float64Array.from(values).sort();
    const count = sorted.length;
    const at = (percent: number) =>
        count === 0 ? 0 : round(sorted[Math.max(0, Math.min(count - 1, Math.ceil((percent / 100) * count) - 1))], 2);
    const sum = sorted.reduce((total, value) => total + value, 0);
    return { avg: round(sum / Math.max(count, 1), 2), p50: at(50), p95: at(95), p99: at(99), max: at(100) };
}

/** Measurements of the newest frames: the time since the frame before, the working time and the draw calls. */
export class FrameRings {
    /** The number of frames since the last reset. In a long run, not all of them are kept. */
    recorded = 0;
    private readonly frameMs = new Float32Array(RING_SIZE);
    private readonly workMs = new Float32Array(RING_SIZE);
    private readonly draws = new Uint32Array(RING_SIZE);

    get kept(): number {
        return Math.min(this.recorded, RING_SIZE);
    }

    add(frameMs: number, workMs: number, draws: number): void {
        const index = this.recorded++ % RING_SIZE;
        this.frameMs[index] = frameMs;
        this.workMs[index] = workMs;
        this.draws[index] = draws;
    }

    summarize() {
        const { kept } = this;
        const frameMs = this.frameMs.subarray(0, kept);
        const drawingMs = frameMs.reduce((sum, value) => sum + value, 0);
        return {
            drawingSeconds: round(drawingMs / 1000, 1),
            fps: kept > 0 ? round((kept * 1000) / drawingMs, 1) : 0,
            frameMs: summarize(frameMs),
            workMs: summarize(this.workMs.subarray(0, kept)),
            drawCalls: summarize(this.draws.subarray(0, kept)),
            hitches: frameMs.reduce((count, value) => count + (value > HITCH_MS ? 1 : 0), 0),
        };
    }

    /** Adds up the measurements of the newest frames, until these cover `spanMs`. */
    sumNewest(spanMs: number) {
        const sum = { frames: 0, frameMs: 0, workMs: 0, draws: 0, longestMs: 0 };
        while (sum.frames < this.kept && sum.frameMs < spanMs) {
            const index = (this.recorded - 1 - sum.frames) % RING_SIZE;
            sum.frames++;
            sum.frameMs += this.frameMs[index];
            sum.workMs += this.workMs[index];
            sum.draws += this.draws[index];
            sum.longestMs = Math.max(sum.longestMs, this.frameMs[index]);
        }
        return sum;
    }
}
