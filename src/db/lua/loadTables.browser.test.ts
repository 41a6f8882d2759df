/*
 * Tests the loading of tables in a browser, with the real thread, workers and Lua machine. The
 * setup silences the console, starts the thread and opens the client's files, which the first test
 * needs. That test runs both loading stages and samples their results through the lookups. The
 * others check the compiler and what a Lua machine leaves behind on the page.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { Thread } from '../../core/files/Thread';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { DBManager } from '../DBManager';
import { getQuestInfo } from '../lookups/contents';
import { getItemInfo } from '../lookups/items/itemInfo';
import { getMapName, getTownInfo } from '../lookups/maps';
import { getMessage, getSkillDescription } from '../lookups/messages';
import { SKID } from '../tables/skills/SKID';
import { compileLuaText } from './machine/compileLuaText';
import { LuaVM } from './machine/LuaVM';
import { isLuaChunk } from './machine/rewriteLuaChunk';

beforeAll(async () => {
    // The spies also record the calls, which the first test uses to find errors that the loaders
    // caught.
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    // The hook is in place before the thread starts, so the event can't be missed.
    const ready = new Promise<void>((resolve) => Thread.hook('THREAD_READY', () => resolve()));
    Thread.init();
    await ready;
    const opened = new Promise<void>((resolve) => {
        Client.onFilesLoaded = () => resolve();
    });
    await Client.init([]);
    await opened;
});

test('both stages load the tables of the sample game and report their progress', async () => {
    ConfigStore.set('loadLua', true);
    PACKETVER.value = 20_250_716;
    const progress: [done: number, total: number][] = [];
    DBManager.onProgress = (done, total) => progress.push([done, total]);
    await new Promise<void>((resolve) => {
        DBManager.onReady = resolve;
        DBManager.init();
    });
    // The first stage has four steps, so the reports are [1, 4], [2, 4], [3, 4] and [4, 4].
    expect(progress).toEqual([1, 2, 3, 4].map((done) => [done, 4]));
    expect(getMapName('new_zone01.gat')).toBe('Hearth Meadow');

    // Empties the same array, because the progress callback keeps adding to it.
    progress.length = 0;
    await DBManager.lazyInit();
    // Polls, so the test also holds if isLoaded turns true some time after the promise settles.
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    // The counts must go up by one from 1, without gaps or repeats. The total may change on the
    // way, so it isn't compared here.
    expect(progress.map(([done]) => done)).toEqual(progress.map((_, i) => i + 1));
    expect(progress.at(-1)![0]).toBe(DBManager.count);
    expect(getItemInfo(501)).toMatchObject({ identifiedDisplayName: 'Berry Draught', slotCount: 0 });
    expect(getSkillDescription(SKID.NV_FIRSTAID)).toContain('A bandage and a kind word.');
    expect(getTownInfo('new_zone01')).toContainEqual({ Name: 'Miller', X: 50, Y: 60, Type: 0 });
    expect(getQuestInfo(7001)).toMatchObject({ Title: 'Thistles Again', RewardEXP: 50 });
    expect(getMessage(187)).toBe('Unknown place');
    // Loaders log their errors instead of throwing them, so a failed file might show up nowhere
    // else.
    expect(vi.mocked(console.error).mock.calls).toEqual([]);
});

test('a large text is compiled by a worker, and one with errors is returned to report them', async () => {
    const encode = (text: string) => new TextEncoder().encode(text);
    // The text is valid but calls an undefined function. The error when it runs shows that the
    // chunk kept its name and line numbers.
    const text = encode(`local text = "${'x'.repeat(300_000)}" return #text, nothing()`);
    const chunk = await compileLuaText(text, '@list.lua');
    expect(isLuaChunk(chunk)).toBe(true);
    const lua = await LuaVM.create();
    lua.mountFile('list.lua', chunk);
    await expect(lua.doFile('list.lua')).rejects.toThrow("list.lua:1: attempt to call global 'nothing'");
    // The first line is one long comment that makes the text large, and the syntax error is on the
    // second.
    const faulty = encode(`${'-'.repeat(300_000)}\nreturn = 1`);
    // toBe compares identity, so the very same array has to come back, not a copy.
    expect(await compileLuaText(faulty, '@faulty.lua')).toBe(faulty);
});

test('the compiler answers even after an error, because the page waits for it', async () => {
    const worker = new Worker(new URL('./machine/luaCompilerWorker.ts', import.meta.url), { type: 'module' });
    const answer = new Promise((resolve) => worker.addEventListener('message', ({ data }) => resolve(data)));
    // The message holds a name but nothing to compile.
    worker.postMessage({ name: '@nothing.lua' });
    expect(await answer).toBeUndefined();
    worker.terminate();
});

test('no variable of the page keeps the memory of a closed Lua machine', async () => {
    await LuaVM.create();
    expect(['asm', 'handleException'].filter((name) => Object.hasOwn(globalThis, name))).toEqual([]);
});
