export interface LuaBudget {
    readonly instructions: number;
    /**
     * The longest running time, without waiting. This limit also stops loops that spend their time in functions of the
     * page.
     */
    readonly ms: number;
}

/** Limits for scripts that may never end. */
export interface LuaLimits {
    /** The limit for a text that runs without waiting. */
    readonly sync: LuaBudget;
    /** The limit for a text or file that may wait. */
    readonly async: LuaBudget;
}

/** The instructions and the time that one run of a script has left, including everything that it calls. */
export class LuaAllowance {
    private instructions: number;
    private ms: number;
    private countedUpTo = performance.now();

    constructor({ instructions, ms }: LuaBudget) {
        this.instructions = instructions;
        this.ms = ms;
    }

    get isSpent(): boolean {
        return this.instructions < 0 || this.ms < 0;
    }

    /** Subtracts instructions, and the time since the last call. */
    spend(instructions: number): void {
        const now = performance.now();
        this.instructions -= instructions;
        this.ms -= now - this.countedUpTo;
        this.countedUpTo = now;
    }

    /** Ends a wait, whose time doesn't count for the script. */
    endWait(): void {
        this.countedUpTo = performance.now();
    }
}
