import { expect, test } from 'vitest';
import { cdp } from 'vitest/browser';
import { LuaVM } from './LuaVM';

/** The memory of a machine that has been used and closed. */
async function useMachine(): Promise<WeakRef<object>> {
    const lua = await LuaVM.create();
    lua.global.set('keep', () => 1);
    await lua.doString('items = {} for i = 1, 1e5 do items[i] = { keep(i) } end');
    lua.close();
    return new WeakRef(Reflect.get(lua, 'library'));
}

test('a closed machine leaves the memory, be it the first of the page or a later one', async () => {
    const memories = [await useMachine(), await useMachine()];
    const countKept = async () => {
        await (cdp() as unknown as { send(method: string): Promise<void> }).send('HeapProfiler.collectGarbage');
        return memories.filter((memory) => memory.deref()).length;
    };
    await expect.poll(countKept).toBe(0);
});
