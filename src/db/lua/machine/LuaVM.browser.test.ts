/*
 * Checks that nothing in the page holds the library of a closed machine, by forcing garbage
 * collections and counting the weak references that still resolve.
 */
import { expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { LuaVM } from './LuaVM';

/** Uses and closes a machine. Returns a weak reference to its memory. */
async function useMachine(): Promise<WeakRef<object>> {
    const lua = await LuaVM.create();
    lua.global.set('keep', () => 1);
    await lua.doString('items = {} for i = 1, 1e5 do items[i] = { keep(i) } end');
    lua.close();
    return new WeakRef(Reflect.get(lua, 'library'));
}

test('the memory of a closed machine is freed, for the first machine of the page and for later ones', async () => {
    const memories = [await useMachine(), await useMachine()];
    // A successful deref keeps its target until the current job ends, so the count is repeated in
    // later polls.
    const countKept = async () => {
        await (cdp() as unknown as { send(method: string): Promise<void> }).send('HeapProfiler.collectGarbage');
        return memories.filter((memory) => memory.deref()).length;
    };
    await expect.poll(countKept).toBe(0);
});
