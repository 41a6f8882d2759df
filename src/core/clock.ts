// Readings of the system's clock and of the display's clock when `advance` last ran.
let lastDate = Date.now();
let lastFrameTime = performance.now();
let gameTime = lastDate;
let pace = 1;

/**
 * Adds the time since the last call to the game's time. If the system's clock was set back meanwhile, the display's
 * clock is used.
 */
function advance(): void {
    const date = clock.systemTime();
    const frameTime = clock.frameTime();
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

    /** Milliseconds that never jump. The display's frame times use the same scale. */
    frameTime: (): number => performance.now(),

    /** How fast the game's time runs: 1 is normal. A recording sets more to play faster, and 0 to pause. */
    get pace(): number {
        return pace;
    },
    set pace(value: number) {
        advance();
        pace = value;
    },
};
