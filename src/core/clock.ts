// What the system's clock and the display's showed when the game's time was last counted.
let lastDate = Date.now();
let lastFrameTime = performance.now();
let gameTime = lastDate;
let pace = 1;

/** Counts the time since the last call. A clock that has been set back since then tells nothing; the display's does. */
function advance(): void {
    const date = clock.systemTime();
    const frameTime = performance.now();
    const elapsedMs = date >= lastDate ? date - lastDate : Math.max(Math.round(frameTime - lastFrameTime), 0);
    gameTime += elapsedMs * pace;
    lastDate = date;
    lastFrameTime = frameTime;
}

/** The client's sources of time; a test may put its own functions here. */
export const clock = {
    /**
     * The game's time in milliseconds, which the game tick follows. It begins with the system's time and counts the
     * time asleep as well, but it never runs back: a phone may set its clock while somebody plays.
     */
    now(): number {
        advance();
        return Math.floor(gameTime);
    },

    /** The system's time in milliseconds since 1970: for dates that a server has told. */
    systemTime: (): number => Date.now(),

    /** Milliseconds that never jump, on the time line of the display's frame times. */
    frameTime: (): number => performance.now(),

    /** Milliseconds of the game in one of the system: a recording hurries, or holds the game's time still with 0. */
    get pace(): number {
        return pace;
    },
    set pace(value: number) {
        advance();
        pace = value;
    },
};
