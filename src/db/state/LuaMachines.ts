/** A Lua interpreter with global variables and files of its own. */
export interface LuaMachine {
    /** Functions become host functions; undefined removes a variable. */
    readonly global: { get(name: string): unknown; set(name: string, value: unknown): void };
    mountFile(path: string, bytes: Uint8Array): void;
    unmountFile(path: string): void;
    /** Runs a mounted file and gives its first result. It may wait for promises, and others may run meanwhile. */
    doFile(path: string): Promise<unknown>;
    doString(text: string): Promise<unknown>;
    /** Runs a text at once; it cannot wait. */
    doStringSync(text: string): unknown;
    close(): void;
}

interface Machines {
    /** Runs the game's data files. */
    DatabaseLua?: LuaMachine;
    /** Run the companions' scripts, the player's own and those that come with the game. */
    HOAI_VM?: LuaMachine;
    MERAI_VM?: LuaMachine;
    DefaultHOAI_VM?: LuaMachine;
    DefaultMERAI_VM?: LuaMachine;
}

/** The database's interpreters, all created as the second load stage begins. */
export const LuaMachines: Machines = {};
