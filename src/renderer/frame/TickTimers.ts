interface TickTimer {
    readonly callback: () => void;
    /** The game tick from which it may run. */
    readonly tick: number;
    readonly uid: number;
}

/** By due tick, and in the order of their setting where that is equal. */
const timers: TickTimer[] = [];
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
        const timer = { callback, tick: currentTick + delayMs, uid: nextId++ };
        // From the end, where a new timer mostly belongs: a crowded fight has hundreds.
        let place = timers.length;
        while (place > 0 && timers[place - 1].tick > timer.tick) place--;
        timers.splice(place, 0, timer);
        return timer.uid;
    },

    clearTimeout(id: number): void {
        const index = timers.findIndex(({ uid }) => uid === id);
        if (index >= 0) timers.splice(index, 1);
    },

    /** Runs what is due, at most as many timers as there are now: timers that set timers can't hold up the frame. */
    process(tick: number): void {
        for (let left = timers.length; left > 0 && timers[0]?.tick <= tick; left--) {
            const timer = timers.shift();
            try {
                timer?.callback();
            } catch (error) {
                console.error('[TickTimers] timer error', error);
            }
        }
        currentTick = tick;
    },

    free(): void {
        timers.length = 0;
    },
};
