// What the system's clock and the display's showed when the game's time was last asked for.
let lastDate = Date.now();
let lastFrameTime = performance.now();
let tick = lastDate;

/** The client's sources of time; a test may put its own functions here. */
export const clock = {
    /**
     * The game's time in milliseconds, which the game tick follows. It begins with the system's time and counts the
     * time asleep as well, but it never runs back: a phone may set its clock while somebody plays.
     */
    now(): number {
        const date = Date.now();
        const frameTime = performance.now();
        tick += date >= lastDate ? date - lastDate : Math.max(Math.round(frameTime - lastFrameTime), 0);
        lastDate = date;
        lastFrameTime = frameTime;
        return tick;
    },

    /** Milliseconds that never jump, on the time line of the display's frame times. */
    frameTime: (): number => performance.now(),
};
