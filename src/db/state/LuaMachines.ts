/** A Lua interpreter with global variables and files of its own. */
export interface LuaMachine {
    /** The global variables. Functions become callable from Lua; undefined removes a variable. */
    readonly global: { get(name: string): unknown; set(name: string, value: unknown): void };
    mountFile(path: string, bytes: Uint8Array): void;
    unmountFile(path: string): void;
    /** Runs a file and returns its first result. The file may wait for promises, and other files may run meanwhile. */
    doFile(path: string): Promise<unknown>;
    doString(text: string): Promise<unknown>;
    /** Runs a text at once; it cannot wait. */
    doStringSync(text: string): unknown;
    close(): void;
}

interface Machines {
    /** The machine for the game's data files. */
    DatabaseLua?: LuaMachine;
    /** The machines for the companions' scripts: the player's own, and those that come with the game. */
    HOAI_VM?: LuaMachine;
    MERAI_VM?: LuaMachine;
    DefaultHOAI_VM?: LuaMachine;
    DefaultMERAI_VM?: LuaMachine;
}

/** The database's Lua machines. All are created when the second load stage begins. */
export const LuaMachines: Machines = {};
