import { GamepadInput } from './GamepadInput';

const POLL_MS = 100;
/** While there is no pad. */
const IDLE_POLL_MS = 1000;

let isRunning = false;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Reads the gamepad again and again, since the browser reports no input by itself. */
export const GamepadPoller = {
    /** Does nothing while it runs. */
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
            // What a button did may have stopped the loop, or have started it anew.
            clearTimeout(timer);
            if (isRunning) timer = setTimeout(GamepadPoller.run, delayMs);
        }
    },

    stop(): void {
        isRunning = false;
        clearTimeout(timer);
    },
};
