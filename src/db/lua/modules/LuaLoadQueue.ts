import type { LuaVM } from '../machine/LuaVM';

const ignore = () => {};

/**
 * Lets one load at a time use a machine, in the order of their calls. The game's files share the machine's globals, and
 * later files build on what earlier ones left in the tables.
 */
export class LuaLoadQueue {
    private readonly machine: LuaVM;
    /** Ends when the last turn does, and never fails. */
    private lastTurn: Promise<void>;

    constructor(machine: LuaVM, after = Promise.resolve()) {
        this.machine = machine;
        this.lastTurn = after;
    }

    /** Gives what the turn gives, or its failure, which keeps no later turn waiting. */
    add<Result>(turn: (machine: LuaVM) => Promise<Result>): Promise<Result> {
        const result = this.lastTurn.then(() => turn(this.machine));
        this.lastTurn = result.then(ignore, ignore);
        return result;
    }

    /** Keeps the next place for loads that are yet to come; the others go on once it is released. */
    hold(): { readonly place: LuaLoadQueue; readonly release: () => void } {
        const place = new LuaLoadQueue(this.machine, this.lastTurn);
        let release = ignore;
        this.lastTurn = new Promise((resolve) => {
            release = resolve;
        });
        return { place, release };
    }
}
