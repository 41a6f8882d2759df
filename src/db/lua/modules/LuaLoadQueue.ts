import type { LuaVM } from '../machine/LuaVM';

export type LuaTurn = (machine: LuaVM) => Promise<void>;

/**
 * Lets one load at a time use a machine, in the order of their calls. The game's files share the machine's globals, and
 * later files build on what earlier ones left in the tables.
 */
export class LuaLoadQueue {
    private readonly machine: LuaVM;
    private lastTurn: Promise<void>;

    constructor(machine: LuaVM, after = Promise.resolve()) {
        this.machine = machine;
        this.lastTurn = after;
    }

    /** `done` is called once, however the turn ends. */
    add(turn: LuaTurn, done: () => void): void {
        const run = async () => {
            for (const step of [turn, done]) {
                try {
                    await step(this.machine);
                } catch (error) {
                    console.error('[DBManager] A load of Lua tables failed:', error);
                }
            }
        };
        this.lastTurn = this.lastTurn.then(run);
    }

    /** Keeps the next place for loads that are yet to come; the others go on once it is released. */
    hold(): { readonly place: LuaLoadQueue; readonly release: () => void } {
        const place = new LuaLoadQueue(this.machine, this.lastTurn);
        let release = () => {};
        this.lastTurn = new Promise((resolve) => {
            release = resolve;
        });
        return { place, release };
    }
}
