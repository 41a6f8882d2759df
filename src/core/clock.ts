/** The client's one source of time; a test may put its own functions here. */
export const clock = {
    /** The system's time in milliseconds since 1970, which the game tick follows. */
    now: (): number => Date.now(),

    /** Milliseconds that never jump, on the time line of the display's frame times. */
    frameTime: (): number => performance.now(),
};
