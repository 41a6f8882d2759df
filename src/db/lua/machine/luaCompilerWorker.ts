import { type LuaLibrary, LuaStatus, loadCode, openLuaLibrary } from './LuaLibrary';

export interface CompileMessage {
    readonly code: Uint8Array<ArrayBuffer>;
    /** The name of the code in error messages. */
    readonly name: string;
}

const GC_STOP = 0;
/** Shorter pieces are copied byte by byte, which is faster than a library call for each. */
const LONG_PIECE_BYTES = 64;

/** Writes a compiled function. The interpreter hands it over in pieces of a few bytes. */
function dump(library: LuaLibrary, state: number, expectedBytes: number): Uint8Array<ArrayBuffer> {
    const { HEAPU8 } = library;
    let bytes = new Uint8Array(expectedBytes);
    let length = 0;
    const write = (_state: number, address: number, size: number) => {
        if (length + size > bytes.length) {
            const larger = new Uint8Array(Math.max(bytes.length * 2, length + size));
            larger.set(bytes);
            bytes = larger;
        }
        if (size >= LONG_PIECE_BYTES) bytes.set(HEAPU8.subarray(address, address + size), length);
        else for (let i = 0; i < size; i++) bytes[length + i] = HEAPU8[address + i];
        length += size;
        return 0;
    };
    library._lua_dump(state, library.addFunction(write, 'iiiii'), 0);
    return bytes.subarray(0, length);
}

/** Compiles a text. Undefined if it has errors, which are reported when it is run. */
function compile(library: LuaLibrary, { code, name }: CompileMessage): Uint8Array<ArrayBuffer> | undefined {
    const state = library._luaL_newstate();
    // Nothing is freed before the end, so searching for garbage would only cost time.
    library._lua_gc(state, GC_STOP, 0);
    return loadCode(library, state, code, name) === LuaStatus.Ok ? dump(library, state, code.length) : undefined;
}

function start(): void {
    const opening = openLuaLibrary();
    globalThis.addEventListener('message', async ({ data }: MessageEvent<CompileMessage>) => {
        let chunk: Uint8Array<ArrayBuffer> | undefined;
        try {
            chunk = compile(await opening, data);
        } catch (error) {
            // The page needs an answer even after an error. Without a compiled file, it compiles the text itself.
            console.warn(`[DBManager] No worker can compile ${data.name}:`, error);
        }
        globalThis.postMessage(chunk, { transfer: chunk ? [chunk.buffer] : [] });
    });
}

// Tools load every module to check it, so the work starts only inside a worker.
if ('WorkerGlobalScope' in globalThis) start();
