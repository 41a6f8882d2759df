import { MinHeap } from '../../core/MinHeap';

interface TickTimer {
    readonly callback: () => void;
    /** The game tick from which it may run. */
    readonly tick: number;
    readonly uid: number;
}

/** By due tick, and in the order of their setting where that is equal. A hidden page gathers tens of thousands. */
const queue = new MinHeap<TickTimer>((a, b) => a.tick < b.tick || (a.tick === b.tick && a.uid < b.uid));
/** The ids of those that were not cleared. */
const pending = new Set<number>();
let currentTick = 0;
let nextId = 1;

/** Delays of the game: they pass only while frames are drawn, and end inside a frame. */
export const TickTimers = {
    /** The tick of the last frame; while timers run, that is the one before theirs. */
    get lastFrame(): number {
        return currentTick;
    },

    /** Counts from the tick of the last frame. The id is never 0. */
    setTimeout(callback: () => void, delayMs: number): number {
        const uid = nextId++;
        pending.add(uid);
        queue.push({ callback, tick: currentTick + delayMs, uid });
        return uid;
    },

    clearTimeout(id: number): void {
        pending.delete(id);
    },

    /** Runs what is due, at most as many timers as there are now: timers that set timers can't hold up the frame. */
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
