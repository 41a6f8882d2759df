/** The machine's states. Their numbers are also those of the sprite's actions. */
const STATE = { IDLE: 0, SPIN: 1, WIN: 2, LOSE: 3 } as const;
const IDLE_SPEED = 2;
/** How much longer the machine spins after its animation has ended, in frames. */
const EXTRA_SPIN = { WIN: 7, LOSE: 3 } as const;

interface TimedAction {
    readonly animations: { readonly length: number };
    readonly delay: number;
}

/** Which action and frame the slot machine shows: it idles until the result is known, spins, and wins or loses. */
export class SlotReels {
    action: number = STATE.IDLE;
    frame = 0;
    /** True when the closing action has played to its end. */
    isOver = false;

    private state: number = STATE.IDLE;
    private isWon = false;
    private startTick = 0;

    get isIdle(): boolean {
        return this.state === STATE.IDLE;
    }

    idle(tick: number): void {
        this.enter(STATE.IDLE, tick);
    }

    spin(isWon: boolean, tick: number): void {
        this.isWon = isWon;
        this.enter(STATE.SPIN, tick);
    }

    update(actions: readonly (TimedAction | undefined)[], tick: number): void {
        const action = actions[this.state];
        const frameCount = action?.animations.length ?? 0;
        // An action that the file lacks takes no time.
        const steps = action?.delay ? Math.max(tick - this.startTick, 0) / action.delay : Number.MAX_SAFE_INTEGER;
        let step = Math.floor(this.isIdle ? steps * IDLE_SPEED : steps);
        this.action = this.state;
        if (this.state === STATE.SPIN) {
            const total = frameCount + (this.isWon ? EXTRA_SPIN.WIN : EXTRA_SPIN.LOSE);
            step = Math.min(step, total);
            if (step === total) this.enter(this.isWon ? STATE.WIN : STATE.LOSE, tick);
        } else if (!this.isIdle) this.isOver = step >= frameCount;
        this.frame = frameCount > 0 ? step % frameCount : 0;
    }

    private enter(state: number, tick: number): void {
        this.state = state;
        this.startTick = tick;
        this.isOver = false;
    }
}
