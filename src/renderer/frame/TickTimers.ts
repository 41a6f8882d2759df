import { MinHeap } from '../../core/MinHeap';

interface TickTimer {
    readonly callback: () => void;
    /** The game tick at which the timer is due. */
    readonly tick: number;
    readonly uid: number;
}

/** The timers in the order in which they are due. While the page is hidden, tens of thousands may gather. */
const queue = new MinHeap<TickTimer>((a, b) => a.tick < b.tick || (a.tick === b.tick && a.uid < b.uid));
/** The ids of all timers that were not cleared. */
const pending = new Set<number>();
let currentTick = 0;
let nextId = 1;

/** Timers in game time. It passes only while frames are drawn, and timers run inside a frame. */
export const TickTimers = {
    /** The tick of the last frame. Inside a timer, this is the frame before the current one. */
    get lastFrame(): number {
        return currentTick;
    },

    /** Runs a callback after a delay, counted from the last frame. Returns an id, which is never 0. */
    setTimeout(callback: () => void, delayMs: number): number {
        const uid = nextId++;
        pending.add(uid);
        queue.push({ callback, tick: currentTick + delayMs, uid });
        return uid;
    },

    clearTimeout(id: number): void {
        pending.delete(id);
    },

    /**
     * Runs the timers that are due, but not more than exist now. So timers that set new timers can't block the frame.
     */
    process(tick: number): void {
        let left = pending.size;
        for (let next = queue.peek(); left > 0 && next && next.tick <= tick; next = queue.peek()) {
            queue.pop();
            if (!pending.delete(next.uid)) continue;
            left--;
            try {
                next.callback();
            } catch (error) {
                console.error('[TickTimers] timer error', error);
            }
        }
        currentTick = tick;
    },

    free(): void {
        queue.clear();
        pending.clear();
    },
};
