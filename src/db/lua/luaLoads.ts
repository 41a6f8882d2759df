import { errorText } from '../../core/errorText';
import { loadTableFile } from '../loaders/loadTableFile';
import { DBState } from '../state/DBState';
import { compileLuaText } from './machine/compileLuaText';
import type { LuaVM } from './machine/LuaVM';
import { LuaLoadQueue } from './modules/LuaLoadQueue';
import { dropMark } from './modules/luaPaths';

interface LuaSource {
    readonly path: string;
    /** The file's name inside the Lua machine. */
    readonly name: string;
    /** The file's content; undefined when it is missing. */
    readonly code: Promise<Uint8Array | undefined>;
}

/** The result of a load: the file was missing, caused an error, or was loaded. */
type LuaLoadEnd = 'missing' | 'failed' | 'loaded';

interface LuaTableLoad {
    /** The name of the load in error messages. */
    readonly name: string;
    readonly path: string;
    readonly mountedAs?: string;
    /** Functions and constants that the file or `pass` uses. Undefined removes one that another file has left. */
    readonly globals: Readonly<Record<string, unknown>>;
    /** Lua code that passes the file's tables to these functions. */
    readonly pass: string;
    readonly isSilent?: boolean;
}

let queue: LuaLoadQueue | undefined;
let currentMachine: LuaVM | undefined;

/** Makes loads use this machine. Loads that still wait for an earlier machine no longer fill any table. */
export function startLuaLoads(machine: LuaVM): void {
    currentMachine = machine;
    queue = new LuaLoadQueue(machine);
}

/** Forgets the closed machine, whose memory is large. */
export function endLuaLoads(): void {
    currentMachine = undefined;
    queue = undefined;
}

/** Runs a load after all earlier ones. Undefined when its machine has been replaced meanwhile. */
export async function takeTurn<Result>(turn: (machine: LuaVM) => Promise<Result>): Promise<Result | undefined> {
    if (!queue) throw new Error('Lua tables are loaded before there is a machine for them');
    return queue.add(async (machine) => (machine === currentMachine ? turn(machine) : undefined));
}

interface HeldTurn {
    /** Runs a function. The loads that it starts before it returns run at the reserved place. */
    next<Result>(start: () => Result): Result;
    release(): void;
}

/** Reserves a place among the loads, so that several can run there one after another. */
export function holdTurn(): HeldTurn {
    if (!queue) throw new Error('Lua tables are loaded before there is a machine for them');
    const { place, release } = queue.hold();
    const next = <Result>(start: () => Result): Result => {
        const outer = queue;
        queue = place;
        try {
            return start();
        } finally {
            queue = outer;
        }
    };
    return { next, release };
}

function loadContent(path: string): Promise<ArrayBuffer | Uint8Array<ArrayBuffer> | undefined> {
    return new Promise((resolve) =>
        loadTableFile(path, resolve, (isLost) => {
            if (isLost) DBState.lostFiles.add(path);
            resolve(undefined);
        }),
    );
}

async function readCode(path: string, name: string, isSilent: boolean): Promise<Uint8Array | undefined> {
    const content = await loadContent(path);
    if (content === undefined) return undefined;
    if (!isSilent) console.log(`Loading file "${path}"...`);
    const bytes = content instanceof Uint8Array ? content : new Uint8Array(content);
    return compileLuaText(dropMark(bytes), `@${name}`);
}

/** Requests a file immediately, so that files arrive while others are running. */
export function fetchLuaSource(path: string, name = path, isSilent = false): LuaSource {
    const code = readCode(path, name, isSilent).catch((error) => {
        console.error(`[DBManager] "${path}" cannot be read: ${errorText(error)}`);
        return undefined;
    });
    return { path, name, code };
}

/** Reads files that are useful only together. Undefined when one of them is missing. */
export async function readTogether(loader: string, sources: readonly LuaSource[]): Promise<Uint8Array[] | undefined> {
    const codes: Uint8Array[] = [];
    for (const { path, code } of sources) {
        const bytes = await code;
        if (!bytes) {
            console.error(`[${loader}] - Failed to load ${path}`);
            return undefined;
        }
        codes.push(bytes);
    }
    return codes;
}

export function setGlobals(machine: LuaVM, globals: Readonly<Record<string, unknown>>): void {
    for (const [name, value] of Object.entries(globals)) machine.global.set(name, value);
}

/** Functions for the code in `pass`. `in_order` works like `ipairs`, but continues after a gap in the list. */
const PASS_FUNCTIONS = `
local function in_order(list)
    local positions, step = {}, 0
    for position in pairs(list) do
        if type(position) == 'number' then positions[#positions + 1] = position end
    end
    table.sort(positions)
    return function()
        step = step + 1
        return positions[step], list[positions[step]]
    end
end
`;

/** Runs Lua code that passes the tables of loaded files to the database. */
export async function runPass(machine: LuaVM, pass: string): Promise<void> {
    await machine.doString(PASS_FUNCTIONS + pass);
}

interface LuaStep {
    readonly name: string;
    readonly code: Uint8Array;
    /** Lua code to run directly after this file. */
    readonly after?: string;
}

/** Runs files one after another. The machine doesn't keep the files themselves. */
export async function runSources(machine: LuaVM, steps: readonly LuaStep[]): Promise<void> {
    const mounted: string[] = [];
    try {
        for (const { name, code, after } of steps) {
            mounted.push(name);
            await machine.mountAndRun(name, code);
            if (after) await runPass(machine, after);
        }
    } finally {
        for (const name of mounted) if (machine.files.isFile(name)) machine.unmountFile(name);
    }
}

/** Loads one file into a table and returns the result. */
export async function loadLuaTable(load: LuaTableLoad): Promise<LuaLoadEnd> {
    const { name, path, mountedAs = path, globals, pass, isSilent } = load;
    const source = fetchLuaSource(path, mountedAs, isSilent);
    const end = await takeTurn(async (machine): Promise<LuaLoadEnd> => {
        const code = await source.code;
        if (!code) return 'missing';
        try {
            setGlobals(machine, globals);
            await runSources(machine, [{ name: mountedAs, code, after: pass }]);
            return 'loaded';
        } catch (error) {
            console.error(`[${name}] Error: `, error);
            return 'failed';
        }
    });
    return end ?? 'missing';
}
