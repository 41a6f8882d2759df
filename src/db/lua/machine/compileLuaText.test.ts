import { expect, test, vi } from 'vitest';
import { compileLuaText, prepareLuaCompiler } from './compileLuaText';

test('a large text is used as it is when the compiler was lost on its way, be it early or late', async () => {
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
    workers[0].dispatchEvent(new Event('error'));
    const code = new Uint8Array(1 << 20).fill(0x20);
    expect(await compileLuaText(code, 'items.lub')).toBe(code);
    expect(workers).toHaveLength(2);
    vi.unstubAllGlobals();
});
