import { clock } from '../../core/clock';

const MAX_SAMPLES = 600;
/** A reply that comes later than this is ignored. */
const LOST_REPLY_MS = 10_000;
const PAUSE_MS = 1000;

interface LatencySummary {
    readonly count: number;
    readonly median: number;
    readonly p95: number;
}

type Series = 'frames' | 'input' | 'reply' | 'present';

const series: Record<Series, number[]> = { frames: [], input: [], reply: [], present: [] };
/** When the joystick was moved, in frame time; 0 when there is no measurement. */
let inputTime = 0;
let replyTime = 0;
let lastFrameTime = 0;
let request: { readonly x: number; readonly y: number; readonly at: number } | undefined;

function record(name: Series, value: number): void {
    series[name].push(value);
    if (series[name].length > MAX_SAMPLES) series[name].shift();
}

function summarize(values: readonly number[]): LatencySummary | null {
    const count = values.length;
    if (count === 0) return null;
    const sorted = [...values].sort((a, b) => a - b);
    return {
        count,
        median: Math.round(sorted[Math.floor(count / 2)]),
        p95: Math.round(sorted[Math.ceil(count * 0.95) - 1]),
    };
}

/** Measures the time from a movement of the joystick, through the server, to the screen, in milliseconds. */
export const LatencyProbe = {
    enabled: false,

    /** Notes that the joystick was moved. */
    input(): void {
        if (!LatencyProbe.enabled) return;
        inputTime = clock.frameTime();
        request = undefined;
    },

    /** Notes a request to walk to this cell. */
    sent(x: number, y: number): void {
        if (!LatencyProbe.enabled || inputTime === 0) return;
        const at = clock.frameTime();
        record('input', at - inputTime);
        request = { x, y, at };
        inputTime = 0;
    },

    /** Notes the server's permission to walk to this cell. */
    reply(x: number, y: number): void {
        if (!LatencyProbe.enabled || request?.x !== x || request.y !== y) return;
        const now = clock.frameTime();
        if (now - request.at < LOST_REPLY_MS) {
            record('reply', now - request.at);
            replyTime = now;
        }
        request = undefined;
    },

    /** Notes that a frame was drawn. */
    frame(): void {
        if (!LatencyProbe.enabled) return;
        const now = clock.frameTime();
        if (lastFrameTime !== 0 && now - lastFrameTime < PAUSE_MS) record('frames', now - lastFrameTime);
        lastFrameTime = now;
        if (replyTime === 0) return;
        record('present', now - replyTime);
        replyTime = 0;
    },

    reset(): void {
        for (const values of Object.values(series)) values.length = 0;
        inputTime = replyTime = lastFrameTime = 0;
        request = undefined;
    },

    snapshot(): Record<Series, LatencySummary | null> {
        return {
            frames: summarize(series.frames),
            input: summarize(series.input),
            reply: summarize(series.reply),
            present: summarize(series.present),
        };
    },
};
