/*
 * Checks that a failed worker costs only the compiling: the caller still gets its own bytes back.
 */
import { expect, test, vi } from 'vitest';
import { compileLuaText, prepareLuaCompiler } from './compileLuaText';

test('a large text is used unchanged when the compiler could not be loaded, before or after the request', async () => {
    const workers: EventTarget[] = [];
    class LostWorker extends EventTarget {
        constructor() {
            super();
            workers.push(this);
        }
        postMessage(): void {
            queueMicrotask(() => this.dispatchEvent(new Event('error')));
        }
        terminate(): void {}
    }
    vi.stubGlobal('Worker', LostWorker);
    prepareLuaCompiler();
    // The prepared worker fails first, so it must be dropped. The request then starts a second
    // one, which fails after its message.
    workers[0].dispatchEvent(new Event('error'));
    const code = new Uint8Array(1 << 20).fill(0x20);
    expect(await compileLuaText(code, 'items.lub')).toBe(code);
    expect(workers).toHaveLength(2);
    vi.unstubAllGlobals();
});
