import type { CompileMessage } from './luaCompilerWorker';
import { isLuaChunk } from './rewriteLuaChunk';

/** Files below this size can be compiled within one frame. */
const LARGE_FILE_BYTES = 1 << 18;
const HASH = 0x23;
/** How long the compiler is kept. The item list, for which it exists, has arrived by then. */
const SPARE_TIME_MS = 30_000;

let spare: Worker | undefined;

function startWorker(): Worker {
    const worker = new Worker(new URL('./luaCompilerWorker.ts', import.meta.url), { type: 'module' });
    // A worker whose script couldn't be loaded reports that only once. It isn't kept, because a later call would wait
    // forever.
    worker.addEventListener('error', () => {
        if (spare === worker) spare = undefined;
    });
    return worker;
}

/** Starts a compiler while the files are still loading. */
export function prepareLuaCompiler(): void {
    if (spare || typeof Worker === 'undefined') return;
    const worker = startWorker();
    spare = worker;
    setTimeout(() => {
        if (spare !== worker) return;
        spare = undefined;
        worker.terminate();
    }, SPARE_TIME_MS);
}

/**
 * Compiles a large text in a worker. The interpreter can't pause while compiling, and the list of items would stop the
 * frames for half a second. Small texts and those with errors are returned unchanged.
 */
export async function compileLuaText(code: Uint8Array<ArrayBuffer>, name: string): Promise<Uint8Array<ArrayBuffer>> {
    const isDone = code.length < LARGE_FILE_BYTES || isLuaChunk(code) || code[0] === HASH;
    if (isDone || typeof Worker === 'undefined') return code;
    const worker = spare ?? startWorker();
    spare = undefined;
    try {
        const chunk = await new Promise<Uint8Array<ArrayBuffer> | undefined>((resolve) => {
            worker.addEventListener('message', ({ data }) => resolve(data));
            worker.addEventListener('error', () => resolve(undefined));
            // The bytes are transferred to the worker, so this is a copy: the file cache keeps the original.
            const message: CompileMessage = { code: code.slice(), name };
            worker.postMessage(message, [message.code.buffer]);
        });
        return chunk ?? code;
    } finally {
        worker.terminate();
    }
}
