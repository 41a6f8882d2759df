import type { LuaVM } from '../machine/LuaVM';

const ignore = () => {};

/**
 * Runs the loads of a machine one after another, in the order of their calls. The game's files share global variables,
 * and later files need the tables of earlier ones.
 */
export class LuaLoadQueue {
    private readonly machine: LuaVM;
    /** Settles when the last load has ended, and never fails. */
    private lastTurn: Promise<void>;

    constructor(machine: LuaVM, after = Promise.resolve()) {
        this.machine = machine;
        this.lastTurn = after;
    }

    /** Adds a load and returns its result or error. An error doesn't stop later loads. */
    add<Result>(turn: (machine: LuaVM) => Promise<Result>): Promise<Result> {
        const result = this.lastTurn.then(() => turn(this.machine));
        this.lastTurn = result.then(ignore, ignore);
        return result;
    }

    /** Reserves the next place for further loads. All others continue after `release`. */
    hold(): { readonly place: LuaLoadQueue; readonly release: () => void } {
        const place = new LuaLoadQueue(this.machine, this.lastTurn);
        let release = ignore;
        this.lastTurn = new Promise((resolve) => {
            release = resolve;
        });
        return { place, release };
    }
}
