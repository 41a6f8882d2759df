import { errorText } from '../../core/errorText';
import { loadTableFile } from '../loaders/loadTableFile';
import { compileLuaText } from './machine/compileLuaText';
import type { LuaVM } from './machine/LuaVM';
import { LuaLoadQueue } from './modules/LuaLoadQueue';
import { dropMark } from './modules/luaPaths';

interface LuaSource {
    readonly path: string;
    /** The file's name in the machine. */
    readonly name: string;
    /** Nothing when the file is missing. */
    readonly code: Promise<Uint8Array | undefined>;
}

/** How a load ended: no file, an error, or all well. */
type LuaLoadEnd = 'missing' | 'failed' | 'loaded';

interface LuaTableLoad {
    /** Names the load in error lines. */
    readonly name: string;
    readonly path: string;
    readonly mountedAs?: string;
    /** Host functions and constants that the file or its pass uses. Undefined removes what another file left. */
    readonly globals: Readonly<Record<string, unknown>>;
    /** Hands what the file defined to the host functions. */
    readonly pass: string;
    readonly isSilent?: boolean;
}

let queue: LuaLoadQueue | undefined;
let currentMachine: LuaVM | undefined;

/** Has loads use this machine from now on. Those that still wait for an earlier one fill nothing any more. */
export function startLuaLoads(machine: LuaVM): void {
    currentMachine = machine;
    queue = new LuaLoadQueue(machine);
}

/** Lets go of the machine once it is closed, for its memory is large. */
export function endLuaLoads(): void {
    currentMachine = undefined;
    queue = undefined;
}

/** Runs a load when those before it have ended. It gives nothing when its machine has been replaced by then. */
export async function takeTurn<Result>(turn: (machine: LuaVM) => Promise<Result>): Promise<Result | undefined> {
    if (!queue) throw new Error('Lua tables are loaded before there is a machine for them');
    return queue.add(async (machine) => (machine === currentMachine ? turn(machine) : undefined));
}

interface HeldTurn {
    /** Runs a function; the loads that it starts at once go to the place that is held. */
    next<Result>(start: () => Result): Result;
    release(): void;
}

/** Lets one load follow another in the place of the first. */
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
    return new Promise((resolve) => loadTableFile(path, resolve, () => resolve(undefined)));
}

async function readCode(path: string, name: string, isSilent: boolean): Promise<Uint8Array | undefined> {
    const content = await loadContent(path);
    if (content === undefined) return undefined;
    if (!isSilent) console.log(`Loading file "${path}"...`);
    const bytes = content instanceof Uint8Array ? content : new Uint8Array(content);
    return compileLuaText(dropMark(bytes), `@${name}`);
}

/** Asks for a file at once, so that files arrive while others run. */
export function fetchLuaSource(path: string, name = path, isSilent = false): LuaSource {
    const code = readCode(path, name, isSilent).catch((error) => {
        console.error(`[DBManager] "${path}" cannot be read: ${errorText(error)}`);
        return undefined;
    });
    return { path, name, code };
}

/** The codes of files that are of use together only: nothing when one is missing. */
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

/** What a pass may call: `in_order` is `ipairs` that goes on after a gap in the list. */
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

/** Hands what the files defined to the host functions. */
export async function runPass(machine: LuaVM, pass: string): Promise<void> {
    await machine.doString(PASS_FUNCTIONS + pass);
}

interface LuaStep {
    readonly name: string;
    readonly code: Uint8Array;
    /** Runs when the file has, before the next one does. */
    readonly after?: string;
}

/** Runs files one after another. None of them stays in the machine. */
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

/** Loads one file into a table, and tells how that ended. */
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
