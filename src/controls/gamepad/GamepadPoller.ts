import { GamepadInput } from './GamepadInput';

const POLL_MS = 100;
/** The time between two looks for a gamepad while none is connected. */
const IDLE_POLL_MS = 1000;

let isRunning = false;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Reads the gamepad again and again, since the browser reports no input by itself. */
export const GamepadPoller = {
    /** Starts the loop, unless it runs already. */
    start(): void {
        if (isRunning) return;
        isRunning = true;
        GamepadPoller.run();
    },

    run(): void {
        let delayMs = IDLE_POLL_MS;
        try {
            if (GamepadInput.update()) delayMs = POLL_MS;
        } finally {
            // A button's action may have stopped the loop, or restarted it with a timer of its own, which must not run
            // as well.
            clearTimeout(timer);
            if (isRunning) timer = setTimeout(GamepadPoller.run, delayMs);
        }
    },

    stop(): void {
        isRunning = false;
        clearTimeout(timer);
    },
};
