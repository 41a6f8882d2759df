import type { LuaMachine } from '../../state/LuaMachines';
import { LuaAllowance, type LuaLimits } from './LuaAllowance';
import { LuaFiles } from './LuaFiles';
import { type Address, GLOBALS, type LuaLibrary, LuaStatus, loadCode, openLuaLibrary, REGISTRY } from './LuaLibrary';
import { LuaValues } from './LuaValues';

/** How long a script may run before the page can draw a frame. */
const SLICE_MS = 12;
const INSTRUCTIONS_BETWEEN_LOOKS = 5_000;
const ON_COUNT = 8;
/**
 * The addresses where Lua 5.1 keeps a thread's current depth of C calls, and the depth at which the thread was resumed.
 * A thread can pause only while the two depths are equal. No function of the library returns them, so they are read
 * from memory. They hold for one build of the library only: package.json names its exact version.
 */
const CALL_DEPTH_AT = 52;
const RESUMED_DEPTH_AT = 54;

/** Removes the functions that reach processes or the page, so that scripts can't use them. */
const CLOSE_OFF = `
os.execute = function(command) return command and -1 or 0 end
os.exit = function() error('a script cannot end the game', 2) end
return debug.traceback`;

/**
 * Replaces functions with which a script could avoid its limits. The limits work by a debug hook: a script could remove
 * it, and Lua runs the error handler of an `xpcall` without hooks if a hook raised the error.
 */
const KEEP_WITHIN_LIMITS = `
local is_spent, plain_xpcall = ..., xpcall
debug.sethook = function() end
function xpcall(f, handler)
    if type(handler) ~= 'function' then return plain_xpcall(f, handler) end
    return plain_xpcall(f, function(problem)
        if is_spent() then return problem end
        return handler(problem)
    end)
end`;

const ENDLESS = 'the script has run for too long';

const HASH = 0x23;
const LINE_FEED = 0x0a;

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Lets frames and other events come first. Unlike a timer, this adds no waiting time. */
function nextTurn(): Promise<void> {
    return new Promise((resolve) => {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = () => {
            port1.close();
            resolve();
        };
        port2.postMessage(null);
    });
}

/** A Lua 5.1 interpreter with global variables and files of its own. */
export class LuaVM implements LuaMachine {
    readonly files: LuaFiles;
    readonly global = {
        /** Reads and writes global variables, even if a script has changed how its table of globals works. */
        get: (name: string): unknown => this.getGlobal(name),
        set: (name: string, value: unknown): void => this.setGlobal(name, value),
    };
    private readonly library: LuaLibrary;
    private readonly values: LuaValues;
    private readonly state: Address;
    private readonly traceback: number;
    private readonly hook: Address;
    private readonly limits: LuaLimits | undefined;
    /** The limits of the script that is running, in a machine with limits. */
    private allowance: LuaAllowance | undefined;
    private running: Address = 0;
    private sliceEndsAt = 0;
    private isClosed = false;

    private constructor(library: LuaLibrary, limits: LuaLimits | undefined) {
        this.library = library;
        this.limits = limits;
        this.values = new LuaValues(library);
        this.files = new LuaFiles(library.FS);
        this.hook = library.addFunction((state) => this.onInstructions(state), 'vii');
        this.state = library._luaL_newstate();
        library._luaL_openlibs(this.state);
        loadCode(library, this.state, encoder.encode(CLOSE_OFF), '=setup');
        library._lua_pcall(this.state, 0, 1, 0);
        this.traceback = library._luaL_ref(this.state, REGISTRY);
        if (limits) {
            loadCode(library, this.state, encoder.encode(KEEP_WITHIN_LIMITS), '=setup');
            this.values.push(this.state, () => this.allowance?.isSpent === true);
            library._lua_pcall(this.state, 1, 0, 0);
        }
    }

    static async create(limits?: LuaLimits): Promise<LuaVM> {
        return new LuaVM(await openLuaLibrary(), limits);
    }

    mountFile(path: string, bytes: Uint8Array): void {
        this.files.write(path, bytes);
    }

    unmountFile(path: string): void {
        this.files.remove(path);
    }

    async doFile(path: string): Promise<unknown> {
        return this.runFile(path, this.files.read(path));
    }

    /**
     * Writes a file into the machine and runs it. The file's result stays in the machine: some files return all their
     * definitions.
     */
    async mountAndRun(path: string, bytes: Uint8Array): Promise<void> {
        await this.runFile(path, this.files.write(path, bytes), false);
    }

    async doString(text: string): Promise<unknown> {
        return this.run(encoder.encode(text), text);
    }

    doStringSync(text: string): unknown {
        this.checkOpen();
        const { library, state, values } = this;
        const top = library._lua_gettop(state);
        library._lua_checkstack(state, 8);
        // If a function of the page runs another text, that text uses the limits of the script that called it.
        const outer = this.allowance;
        if (this.limits && !outer) {
            this.allowance = new LuaAllowance(this.limits.sync);
            library._lua_sethook(state, this.hook, ON_COUNT, INSTRUCTIONS_BETWEEN_LOOKS);
        }
        try {
            library._lua_rawgeti(state, REGISTRY, this.traceback);
            const status =
                loadCode(library, state, encoder.encode(text), text) || library._lua_pcall(state, 0, 1, top + 1);
            if (status !== LuaStatus.Ok) throw new Error(this.describe(state));
            return values.read(state, -1);
        } finally {
            this.allowance = outer;
            library._lua_settop(state, top);
        }
    }

    close(): void {
        if (this.isClosed) return;
        this.isClosed = true;
        this.library._lua_close(this.state);
    }

    private runFile(path: string, bytes: Uint8Array, hasResult = true): Promise<unknown> {
        // A first line with "#" is meant for a system's shell and isn't Lua.
        const start = bytes[0] === HASH ? bytes.indexOf(LINE_FEED) : 0;
        return this.run(start < 0 ? new Uint8Array() : bytes.subarray(start), `@${path}`, hasResult);
    }

    private async run(code: Uint8Array, name: string, hasResult = true): Promise<unknown> {
        this.checkOpen();
        const { library, values } = this;
        // Loading a large file holds up the frames too, so the time until the first pause begins before it.
        this.sliceEndsAt = performance.now() + SLICE_MS;
        const thread = library._lua_newthread(this.state);
        const anchor = library._luaL_ref(this.state, REGISTRY);
        try {
            let status = loadCode(library, thread, code, name);
            if (status !== LuaStatus.Ok) throw new Error(this.describe(thread));
            library._lua_sethook(thread, this.hook, ON_COUNT, INSTRUCTIONS_BETWEEN_LOOKS);
            const allowance = this.limits && new LuaAllowance(this.limits.async);
            const resume = () => this.resume(thread, allowance);
            for (status = resume(); status === LuaStatus.Yield; status = resume()) {
                // A pause costs instructions too, because a script may do nothing but pause.
                allowance?.spend(INSTRUCTIONS_BETWEEN_LOOKS);
                if (allowance?.isSpent) throw new Error(ENDLESS);
                const promise = library._lua_gettop(thread) > 0 ? values.takePromise(thread, -1) : undefined;
                library._lua_settop(thread, 0);
                await (promise ? Promise.allSettled([promise]) : nextTurn());
                this.checkOpen();
                this.sliceEndsAt = performance.now() + SLICE_MS;
            }
            if (status !== LuaStatus.Ok) throw new Error(this.describeFailure(thread));
            return hasResult && library._lua_gettop(thread) > 0 ? values.read(thread, 1) : undefined;
        } finally {
            if (!this.isClosed) library._luaL_unref(this.state, REGISTRY, anchor);
        }
    }

    private resume(thread: Address, allowance: LuaAllowance | undefined): number {
        const outer = [this.running, this.allowance] as const;
        [this.running, this.allowance] = [thread, allowance];
        allowance?.endWait();
        try {
            return this.library._lua_resume(thread, 0);
        } finally {
            [this.running, this.allowance] = outer;
        }
    }

    private onInstructions(thread: Address): undefined {
        this.allowance?.spend(INSTRUCTIONS_BETWEEN_LOOKS);
        if (this.allowance?.isSpent) this.breakOff(thread);
        else this.pauseIfDue(thread);
    }

    /**
     * Ends a script at its limit. Every further instruction fails too, so that the script can't go on after its own
     * `pcall`.
     */
    private breakOff(thread: Address): void {
        const { library } = this;
        library._lua_sethook(thread, this.hook, ON_COUNT, 1);
        library._luaL_where(thread, 0);
        this.values.push(thread, ENDLESS);
        library._lua_concat(thread, 2);
        library._lua_error(thread);
    }

    /**
     * Pauses the script if a frame is due, but not in a coroutine of the script itself: its caller would take the pause
     * for a result.
     */
    private pauseIfDue(thread: Address): void {
        if (thread !== this.running || performance.now() < this.sliceEndsAt) return;
        const { HEAPU16 } = this.library;
        const canPause = HEAPU16[(thread + CALL_DEPTH_AT) >> 1] === HEAPU16[(thread + RESUMED_DEPTH_AT) >> 1];
        if (canPause) this.library._lua_yield(thread, 0);
    }

    private getGlobal(name: string): unknown {
        this.checkOpen();
        const { library, state, values } = this;
        values.push(state, name);
        library._lua_rawget(state, GLOBALS);
        const value = values.read(state, -1);
        library._lua_settop(state, -2);
        return value;
    }

    private setGlobal(name: string, value: unknown): void {
        this.checkOpen();
        this.values.push(this.state, name);
        this.values.push(this.state, value);
        this.library._lua_rawset(this.state, GLOBALS);
    }

    /** The error of a failed thread, with the calls that led to it. */
    private describeFailure(thread: Address): string {
        const { library, state } = this;
        const top = library._lua_gettop(state);
        library._lua_checkstack(state, 4);
        library._lua_checkstack(thread, 1);
        library._lua_rawgeti(state, REGISTRY, this.traceback);
        library._lua_pushthread(thread);
        library._lua_insert(thread, -2);
        library._lua_xmove(thread, state, 2);
        library._lua_pcall(state, 2, 1, 0);
        const text = this.describe(state);
        library._lua_settop(state, top);
        return text;
    }

    private describe(state: Address): string {
        const error = this.values.read(state, -1);
        return error instanceof Uint8Array ? decoder.decode(error) : `the script failed with ${JSON.stringify(error)}`;
    }

    private checkOpen(): void {
        if (this.isClosed) throw new Error('This Lua machine was closed');
    }
}
