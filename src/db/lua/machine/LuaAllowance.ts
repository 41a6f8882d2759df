export interface LuaBudget {
    readonly instructions: number;
    /** Of running, not of waiting. It catches the loops whose time passes in host functions. */
    readonly ms: number;
}

/** For scripts that may never end. */
export interface LuaLimits {
    /** A text that is run at once. */
    readonly sync: LuaBudget;
    /** A text or file that may wait. */
    readonly async: LuaBudget;
}

/** What is left to one run of a script, with all that it calls. */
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

    /** Takes the instructions, and the time since the last call. */
    spend(instructions: number): void {
        const now = performance.now();
        this.instructions -= instructions;
        this.ms -= now - this.countedUpTo;
        this.countedUpTo = now;
    }

    /** The time since the last call was none of the script's. */
    endWait(): void {
        this.countedUpTo = performance.now();
    }
}
