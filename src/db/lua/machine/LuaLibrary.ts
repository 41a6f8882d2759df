import { LuaApi } from 'wasmoon-lua5.1';

const LIBRARY = new URL('../../../../node_modules/wasmoon-lua5.1/dist/liblua5.1.wasm', import.meta.url);

/** Address of a thread, of bytes or of a function in the library's memory. */
export type Address = number;

export interface LuaFileSystem {
    readonly streams: readonly unknown[];
    open(path: string, flags: string): unknown;
    close(stream: unknown): void;
    mkdir(path: string): void;
    writeFile(path: string, bytes: Uint8Array): void;
    readFile(path: string): Uint8Array<ArrayBuffer>;
    unlink(path: string): void;
    stat(path: string): { readonly mode: number };
    isFile(mode: number): boolean;
}

/** Lua's C functions. They are called directly, because the package's own wrappers read every text as UTF-8. */
export interface LuaLibrary {
    readonly HEAPU8: Uint8Array<ArrayBuffer>;
    readonly HEAP32: Int32Array;
    readonly HEAPU16: Uint16Array;
    readonly HEAPF64: Float64Array;
    readonly FS: LuaFileSystem;
    /** Makes a function that Lua can call. The signature has one letter for the result and one for each argument. */
    addFunction(run: (...values: number[]) => number | undefined, signature: string): Address;
    _malloc(size: number): Address;
    _free(address: Address): void;

    _luaL_newstate(): Address;
    _luaL_openlibs(state: Address): void;
    _lua_close(state: Address): void;
    _lua_newthread(state: Address): Address;
    _lua_resume(state: Address, argumentCount: number): number;
    _lua_yield(state: Address, resultCount: number): number;
    _lua_sethook(state: Address, hook: Address, mask: number, count: number): number;
    _luaL_loadbuffer(state: Address, bytes: Address, size: number, name: Address): number;
    _lua_gc(state: Address, task: number, value: number): number;
    _lua_dump(state: Address, writer: Address, data: Address): number;
    _lua_pcall(state: Address, argumentCount: number, resultCount: number, handler: number): number;
    _lua_error(state: Address): number;
    _luaL_where(state: Address, level: number): void;

    _lua_gettop(state: Address): number;
    _lua_settop(state: Address, index: number): void;
    _lua_checkstack(state: Address, size: number): number;
    _lua_insert(state: Address, index: number): void;
    _lua_concat(state: Address, count: number): void;
    _lua_xmove(from: Address, to: Address, count: number): void;
    _lua_type(state: Address, index: number): number;
    _lua_topointer(state: Address, index: number): Address;
    _lua_touserdata(state: Address, index: number): Address;
    _lua_toboolean(state: Address, index: number): number;
    _lua_tonumber(state: Address, index: number): number;
    _lua_tolstring(state: Address, index: number, length: Address): Address;

    _lua_pushnil(state: Address): void;
    _lua_pushboolean(state: Address, value: number): void;
    _lua_pushnumber(state: Address, value: number): void;
    _lua_pushlstring(state: Address, bytes: Address, length: number): void;
    _lua_pushlightuserdata(state: Address, value: Address): void;
    _lua_pushcclosure(state: Address, run: Address, valueCount: number): void;
    _lua_pushthread(state: Address): number;
    _lua_createtable(state: Address, listSize: number, recordSize: number): void;
    _lua_rawget(state: Address, index: number): void;
    _lua_rawset(state: Address, index: number): void;
    _lua_rawgeti(state: Address, index: number, key: number): void;
    _lua_next(state: Address, index: number): number;
    _luaL_ref(state: Address, table: number): number;
    _luaL_unref(state: Address, table: number, reference: number): void;
}

export const LuaType = { Nil: 0, Boolean: 1, LightUserdata: 2, Number: 3, String: 4, Table: 5 } as const;
export const LuaStatus = { Ok: 0, Yield: 1 } as const;
export const REGISTRY = -10_000;
export const GLOBALS = -10_002;

let hasFirstModule = false;

/**
 * Loads the interpreter with its own memory and files. Some browsers keep the first module until the page is closed, so
 * the first one is created only for this purpose and stays empty.
 */
export async function openLuaLibrary(): Promise<LuaLibrary> {
    if (!hasFirstModule) {
        hasFirstModule = true;
        // An error of the first module is ignored: the second one would fail as well, and reports it.
        createModule().catch(() => {});
    }
    return createModule();
}

/**
 * Creates a module of the interpreter. The package then defines global variables that only print warnings. They would
 * keep the module's memory until the page is closed, so they are removed.
 */
async function createModule(): Promise<LuaLibrary> {
    const earlierGlobals = new Set(Object.getOwnPropertyNames(globalThis));
    const opening = LuaApi.initialize(LIBRARY.href);
    for (const name of Object.getOwnPropertyNames(globalThis)) {
        if (!earlierGlobals.has(name)) Reflect.deleteProperty(globalThis, name);
    }
    const { module } = await opening;
    return module as unknown as LuaLibrary;
}

/** Calls a function with the address of a copy of the bytes in the library's memory. A zero byte follows them. */
export function withBytes<Result>(library: LuaLibrary, bytes: Uint8Array, use: (address: Address) => Result): Result {
    const address = library._malloc(bytes.length + 1);
    if (address === 0) throw new Error(`Lua has no memory for ${bytes.length} bytes`);
    try {
        library.HEAPU8.set(bytes, address);
        library.HEAPU8[address + bytes.length] = 0;
        return use(address);
    } finally {
        library._free(address);
    }
}

const encoder = new TextEncoder();

/** Compiles a text, or loads a compiled chunk, and puts the function or an error on Lua's stack. Returns the status. */
export function loadCode(library: LuaLibrary, state: Address, code: Uint8Array, name: string): number {
    return withBytes(library, encoder.encode(name), (nameAddress) =>
        withBytes(library, code, (address) => library._luaL_loadbuffer(state, address, code.length, nameAddress)),
    );
}
