/*
 * Collects frame times, draw calls and map loading times of the running renderer and shows a
 * summary in a corner of the page. `attach` hooks into a WebGL context, whose draw calls then add
 * to the shared `frame` record. `frameStart` opens that record, and `frameEnd` passes it on to the
 * rings, the vertex total and the list of slow frames. `mapStart`, `mapReady` and the next
 * `frameEnd` must come in this order to complete a map's mark. The overlay and `stats` read the
 * same state, which `reset` starts anew except for the login mark.
 */
import { clock } from '../../core/clock';
import { Disposables } from '../../core/Disposables';
import { every } from '../../core/every';
import { ConfigStore } from '../../core/state/ConfigStore';
import { countDrawCalls } from './countDrawCalls';
import { FrameRings } from './FrameRings';

/**
 * A frame is slow when its interval is longer than this. At a steady 30 fps, with 33.3 ms per
 * frame, all frames count as slow.
 */
const SLOW_FRAME_MS = 33;
const MAX_SLOW_FRAMES = 1000;
const SLOW_FRAME_MEASURE = 'woPerf slow frame';
const OVERLAY_REFRESH_MS = 500;
/** The time that the figures on screen cover. */
const OVERLAY_SPAN_MS = 1000;
const OVERLAY_STYLE = {
    position: 'fixed',
    top: '4px',
    right: '4px',
    zIndex: '100000',
    pointerEvents: 'none',
    whiteSpace: 'pre',
    font: '11px monospace',
    color: 'lightgreen',
    background: 'rgba(0, 0, 0, 0.6)',
};

interface SlowFrame {
    /** When the frame before this one began, in frame time. */
    readonly at: number;
    readonly frameMs: number;
    readonly workMs: number;
    readonly draws: number;
}

/**
 * Both times count from `mapStart`, so `firstFrameMs` includes `loadMs`. It stays null until a
 * frame ends after `mapReady`.
 */
interface MapMark {
    readonly map: string;
    readonly loadMs: number;
    firstFrameMs: number | null;
}

const toTenths = (value: number) => Number(value.toFixed(1));

let rings = new FrameRings();
let vertexTotal = 0;
let statsStart = 0;
let slowFrames: SlowFrame[] = [];
let slowFrameCount = 0;
const marks: { login: number | null; maps: MapMark[] } = { login: null, maps: [] };

/** The frame that is being drawn. Between frames, `workStart` is 0. */
const frame = { workStart: 0, time: 0, interval: 0, draws: 0, vertices: 0 };
/**
 * 0 means that there is no earlier frame to measure from.
 */
let previousTime = 0;

let context: WebGL2RenderingContext | undefined;
const overlay = new Disposables();
let hasOverlay = false;
let isOverlayWanted = true;

let mapLoad: { readonly map: string; readonly start: number } | undefined;
let isFirstFrameDue = false;

/** The memory that the page's scripts use. Null if the browser doesn't tell. */
function readHeapMB(): number | null {
    const { memory } = performance as Performance & { memory?: { usedJSHeapSize: number } };
    return memory ? Math.round(memory.usedJSHeapSize / 2 ** 20) : null;
}

function recordSlowFrame(interval: number, work: number): void {
    // The count goes on when the list is full, so it can exceed the length of the list.
    slowFrameCount++;
    if (slowFrames.length >= MAX_SLOW_FRAMES) return;
    // The interval ended when this frame began. A frame at 5050 with an interval of 50 gives 5000.
    const at = frame.time - interval;
    slowFrames.push({
        at: Math.round(at),
        frameMs: toTenths(interval),
        workMs: toTenths(work),
        draws: frame.draws,
    });
    try {
        performance.measure(SLOW_FRAME_MEASURE, { start: at, end: clock.frameTime() });
    } catch {
        // Errors are ignored: these measurements only help developers, and some web views don't support them.
    }
}

function describe(): string {
    // For 50 frames that took 1000 ms together, the text shows 50 fps and 20.0 ms. Without frames,
    // the means are dashes, and `Math.max` prevents a division by 0.
    const { frames, frameMs, workMs, draws, longestMs } = rings.sumNewest(OVERLAY_SPAN_MS);
    const mean = (sum: number) => (frames > 0 ? (sum / frames).toFixed(1) : '-');
    const lines = [
        `${Math.round((frames * 1000) / Math.max(frameMs, 1))} fps  ${mean(frameMs)} ms (max ${Math.round(longestMs)})`,
        `work ${mean(workMs)} ms  draws ${Math.round(draws / Math.max(frames, 1))}`,
    ];
    const lastMap = marks.maps.at(-1);
    if (lastMap) {
        const login = marks.login === null ? '' : `  login ${marks.login} ms`;
        lines.push(`${lastMap.map} load ${Math.round(lastMap.loadMs)} ms${login}`);
    }
    if (clock.frameTime() - frame.time > OVERLAY_SPAN_MS) lines.push('(no frames)');
    return lines.join('\n');
}

function createOverlay(): void {
    const block = document.createElement('div');
    block.id = 'woPerfOverlay';
    Object.assign(block.style, OVERLAY_STYLE);
    document.body.append(block);
    hasOverlay = true;
    // Clearing the flag lets `overlay(true)` build a new block later.
    overlay.add(() => {
        block.remove();
        hasOverlay = false;
    });
    overlay.add(
        every(OVERLAY_REFRESH_MS, () => {
            block.textContent = describe();
        }),
    );
}

/** Measures frames and draw calls while "perfProbe" is on in the configuration. All times are frame times. */
export const PerfProbe = {
    enabled: false,

    attach(gl: WebGL2RenderingContext): void {
        if (!PerfProbe.enabled) {
            if (!ConfigStore.get('perfProbe', false)) return;
            PerfProbe.enabled = true;
            PerfProbe.reset();
        }
        // Wrapping the same context again would count each draw twice.
        if (gl === context) return;
        context = gl;
        countDrawCalls(gl, (vertices) => {
            frame.draws++;
            frame.vertices += vertices;
        });
        if (!hasOverlay && isOverlayWanted) createOverlay();
    },

    frameStart(time: number): void {
        frame.workStart = clock.frameTime();
        frame.time = time;
        // The interval reaches from the start of the previous frame to the start of this one: 1000
        // and then 1020 gives 20. `frameEnd` leaves a frame with an interval of 0 out of the
        // figures.
        frame.interval = previousTime === 0 ? 0 : time - previousTime;
        // This also drops draws that were made between two frames.
        frame.draws = frame.vertices = 0;
        previousTime = time;
    },

    frameEnd(): void {
        // Ignores a call without a `frameStart` and a second call for the same frame.
        if (frame.workStart === 0) return;
        const now = clock.frameTime();
        const { interval } = frame;
        if (interval > 0) {
            const work = now - frame.workStart;
            rings.add(interval, work, frame.draws);
            vertexTotal += frame.vertices;
            if (interval > SLOW_FRAME_MS) recordSlowFrame(interval, work);
        }
        frame.workStart = frame.interval = 0;
        if (!isFirstFrameDue) return;
        isFirstFrameDue = false;
        const lastMap = marks.maps.at(-1);
        if (lastMap && mapLoad) lastMap.firstFrameMs = toTenths(now - mapLoad.start);
    },

    mapStart(map: string): void {
        mapLoad = { map, start: clock.frameTime() };
        // The next frame then has no interval, so the time spent loading isn't taken for a slow
        // frame.
        previousTime = 0;
    },

    mapReady(): void {
        if (!mapLoad) return;
        marks.maps.push({ map: mapLoad.map, loadMs: toTenths(clock.frameTime() - mapLoad.start), firstFrameMs: null });
        // `mapLoad` stays set, because `frameEnd` still needs its start time.
        isFirstFrameDue = true;
    },

    loginShown(): void {
        marks.login ??= Math.round(clock.frameTime());
    },

    /** Notes that the loop has stopped, so that the pause doesn't count as a frame. */
    stop(): void {
        previousTime = frame.interval = 0;
    },

    // `mapLoad` is kept, so a map that is still loading gets its mark after the reset.
    reset(): void {
        rings = new FrameRings();
        vertexTotal = slowFrameCount = 0;
        slowFrames = [];
        marks.maps = [];
        isFirstFrameDue = false;
        statsStart = clock.frameTime();
        performance.clearMeasures(SLOW_FRAME_MEASURE);
    },

    // The seconds run from the last reset and include pauses. The marks are cloned because
    // `frameEnd` may still fill in the newest one.
    stats() {
        return {
            frames: rings.recorded,
            kept: rings.kept,
            seconds: toTenths((clock.frameTime() - statsStart) / 1000),
            ...rings.summarize(),
            verticesPerFrame: Math.round(vertexTotal / Math.max(rings.recorded, 1)),
            slowFrames: slowFrameCount,
            heapMB: readHeapMB(),
            marks: structuredClone(marks),
        };
    },

    slowFrames(): SlowFrame[] {
        // The name refers to the module's variable, not to this method. The caller gets a list of
        // its own.
        return slowFrames.slice();
    },

    /** Shows or hides the figures at the top right. */
    overlay(isOn: boolean): void {
        // Before `attach` has seen a context, only the wish is stored, and `attach` acts on it
        // later.
        isOverlayWanted = isOn;
        if (!isOn) overlay.dispose();
        else if (!hasOverlay && context) createOverlay();
    },
};
