const REPEAT_MS = 1000 / 30;
const TURN_MS = 1000 / 60;
/** The cosine of 4 degrees. A smaller turn waits for the next regular sending. */
const SAME_DIRECTION = Math.cos(Math.PI / 45);

type Timer = ReturnType<typeof setTimeout>;

interface MoveRepeaterOptions {
    sendMove(x: number, y: number): void;
    /** Runs when the direction is no longer held or can't be sent. */
    sendStop(): void;
    /** While this function returns true, nothing is sent. A direction that is still held afterwards is sent again. */
    blocked?(): boolean;
    /** Runs before the first move, and before the first one after a stop. */
    onStart?(): void;
    /** Returns the current time in milliseconds. */
    clock?(): number;
    schedule?(task: () => void, delayMs: number): Timer;
    cancel?(timer: Timer): void;
}

interface MoveRepeater {
    /** Sets the direction as a vector of length 1, or (0, 0) to stop. */
    update(x: number, y: number): void;
    stop(): void;
    destroy(): void;
}

/** Sends a held direction again and again at an even pace. A change of direction is sent sooner. */
export function createMoveRepeater(options: MoveRepeaterOptions): MoveRepeater {
    const { sendMove, sendStop, blocked = () => false, onStart } = options;
    const { clock = () => performance.now(), schedule = setTimeout, cancel = clearTimeout } = options;
    let held: readonly [x: number, y: number] | undefined;
    let isMoving = false;
    let lastSent: readonly [x: number, y: number] | undefined;
    let lastTime = Number.NEGATIVE_INFINITY;
    let pending: { readonly timer: Timer; readonly dueTime: number } | undefined;

    const clearPending = () => {
        if (pending) cancel(pending.timer);
        pending = undefined;
    };
    const pause = () => {
        if (isMoving) sendStop();
        isMoving = false;
    };
    const stop = () => {
        held = lastSent = undefined;
        lastTime = Number.NEGATIVE_INFINITY;
        clearPending();
        pause();
    };
    const send = () => {
        if (!held) return;
        lastTime = clock();
        lastSent = held;
        if (blocked()) {
            pause();
        } else {
            if (!isMoving) onStart?.();
            isMoving = true;
            sendMove(...held);
        }
        if (held) sendAfter(REPEAT_MS);
    };
    const sendAfter = (delayMs: number) => {
        const dueTime = clock() + delayMs;
        if (pending && pending.dueTime <= dueTime) return;
        clearPending();
        const fire = () => {
            pending = undefined;
            send();
        };
        pending = { timer: schedule(fire, delayMs), dueTime };
    };
    const update = (x: number, y: number) => {
        if (x === 0 && y === 0) {
            stop();
            return;
        }
        held = [x, y];
        const isTurn = !lastSent || x * lastSent[0] + y * lastSent[1] < SAME_DIRECTION;
        const delayMs = (isTurn ? TURN_MS : REPEAT_MS) - (clock() - lastTime);
        if (delayMs > 0) {
            sendAfter(delayMs);
            return;
        }
        clearPending();
        send();
    };
    return { update, stop, destroy: stop };
}
