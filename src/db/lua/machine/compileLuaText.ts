import type { CompileMessage } from './luaCompilerWorker';
import { isLuaChunk } from './rewriteLuaChunk';

/** A smaller file is compiled within a frame. */
const LARGE_FILE_BYTES = 1 << 18;
const HASH = 0x23;
/** The item list, the file that all this is for, has come by then. */
const SPARE_TIME_MS = 30_000;

let spare: Worker | undefined;

function startWorker(): Worker {
    const worker = new Worker(new URL('./luaCompilerWorker.ts', import.meta.url), { type: 'module' });
    // One whose script was lost on its way tells so only once, and would be waited for without end.
    worker.addEventListener('error', () => {
        if (spare === worker) spare = undefined;
    });
    return worker;
}

/** Has a compiler start while the files are on their way. */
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
 * Compiles a large text outside the page: the interpreter cannot pause while it does, and the list of the game's items
 * would hold up the frames for half a second. Others come back as they are, and so do those with errors.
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
            // The cache keeps the file, so a copy of it goes.
            const message: CompileMessage = { code: code.slice(), name };
            worker.postMessage(message, [message.code.buffer]);
        });
        return chunk ?? code;
    } finally {
        worker.terminate();
    }
}
