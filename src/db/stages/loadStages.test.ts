/*
 * Tests both load stages through `DBManager`, with the network and the Lua loaders replaced.
 * `Client.loadFile` answers from `files`, at once or when a test releases the requests held in
 * `waiting`. The fake Lua loaders note their names in `lua.calls` and can be delayed or made to
 * fail through `lua.answers`. As the stages finish in the background, the tests poll for the
 * outcome instead of awaiting it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import { DBManager } from '../DBManager';
import { getItemInfo } from '../lookups/items/itemInfo';
import { getMap } from '../lookups/maps';
import { getMessage } from '../lookups/messages';
import { LuaMachines } from '../state/LuaMachines';
import { onDemandModules } from './onDemandModules';

/** The names of the loaders that were called, and the results that some of them return instead of an empty file. */
const lua = vi.hoisted(() => ({ calls: [] as string[], answers: {} as Record<string, Promise<void> | undefined> }));

vi.mock('../lua/luaTableLoaders', () => {
    // The answer is looked up at the time of the call, so a test can set it after the module was
    // mocked. Without an answer, the loader returns an empty table almost at once.
    const loader = (name: string) => async () => {
        lua.calls.push(name);
        await lua.answers[name];
        return {};
    };
    const own = { createLuaVMs: async () => {}, clearModuleCache: () => {} };
    // A name that `own` lacks yields a recording loader, so a newly used loader needs no entry
    // here.
    const luaTableLoaders = new Proxy(own, {
        get: (target, name: string) => target[name as keyof typeof own] ?? loader(name),
    });
    return { luaTableLoaders };
});

/**
 * The contents of the files by path. A path without an entry counts as missing, and entries stay
 * in place for the tests that follow.
 */
const files: Record<string, string | undefined> = {};
/** When this is set, files wait here until the test answers them. */
let waiting: (() => void)[] | undefined;

beforeEach(() => {
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    vi.spyOn(Client, 'loadFile').mockImplementation((path, onload, onerror) => {
        const text = files[path];
        const answer = () =>
            text === undefined ? onerror?.('missing') : onload?.(new TextEncoder().encode(text) as never);
        // The request is held as a function, so the test decides when, and in which order, the
        // answers arrive.
        if (waiting) waiting.push(answer);
        else answer();
        return undefined;
    });
    lua.calls.length = 0;
    lua.answers = {};
    waiting = undefined;
    // `DBManager` is shared by the tests, so a leftover `isLoaded` would end the next test's
    // polling too early.
    Object.assign(DBManager, { isLoaded: false, onProgress: undefined, onReady: undefined });
    ConfigStore.set('loadLua', true);
});
afterEach(() => vi.restoreAllMocks());

const answerAll = () => {
    // `splice` empties the list before the first answer runs. Requests that the answers cause are
    // therefore kept for the next call.
    for (const answer of waiting?.splice(0) ?? []) answer();
};

test('the first stage fills its tables and continues when files are missing', async () => {
    files['data/mapnametable.txt'] = 'prontera.rsw#Prontera#\n';
    files['data/mp3nametable.txt'] = 'prontera.rsw#bgm\\08.mp3#\n';
    files['data/msgstringtable.csv'] = '1\tHello\n2\tWorld\n';
    const onProgress = vi.fn();
    const onReady = vi.fn(() => expect(getMessage(1)).toBe('World'));
    Object.assign(DBManager, { onProgress, onReady });
    DBManager.init();
    await expect.poll(() => onReady).toHaveBeenCalledOnce();
    // The calls are [1, 4], [2, 4], [3, 4] and [4, 4]. The total is complete from the first call
    // on, and loads whose files are missing count as done too.
    expect(onProgress.mock.calls).toEqual([1, 2, 3, 4].map((done) => [done, 4]));
    // Both text files name `prontera.rsw`, yet their fields end up in one record, which is also
    // found under the `.gat` name.
    expect(getMap('prontera.gat')).toEqual({ name: 'Prontera', mp3: 'bgm\\08.mp3' });
});

test('after a change of server, the first stage loads the new files and ignores the old loads', async () => {
    const remove = vi.spyOn(MemoryManager, 'remove');
    const onReady = vi.fn();
    DBManager.onReady = onReady;
    waiting = [];
    DBManager.init();
    // The requests of the first run are taken out here, so `waiting` holds only those of the
    // second run afterwards.
    const earlier = waiting.splice(0);
    DBManager.init();
    expect(remove).toHaveBeenCalledWith(undefined, 'data/msgstringtable.txt');
    for (const answer of earlier) answer();
    // A timer runs after the pending promise callbacks, so a wrong call of `onReady` would have
    // happened by now.
    await new Promise((resolve) => setTimeout(resolve));
    expect(onReady).not.toHaveBeenCalled();
    await expect
        .poll(() => {
            // One round may not be enough, because the messages load starts on its second file
            // only after the first was answered. So each poll answers again.
            answerAll();
            return onReady;
        })
        .toHaveBeenCalledOnce();
});

test.each([
    { date: 20_211_102, loadLua: true, has: ['loadItemReformFile', 'loadPetInfo'], lacks: ['loadEnchantListFile'] },
    { date: 20_211_103, loadLua: true, has: ['loadEnchantListFile', 'loadSkillInfoList'], lacks: [] },
    { date: 20_211_103, loadLua: false, has: ['loadWorldMapInfo', 'loadTownInfoFile'], lacks: ['loadSkillInfoList'] },
])('client date $date, Lua tables: $loadLua', async ({ date, loadLua, has, lacks }) => {
    // The first two rows differ by one day, and that day decides whether the enchantments are
    // loaded.
    PACKETVER.value = date;
    ConfigStore.set('loadLua', loadLua);
    files['data/num2itemdisplaynametable.txt'] = '990010#Red_Potion#';
    onDemandModules.mergeStrEffects = vi.fn();
    onDemandModules.loadAIDriver = async () => ({
        // The companions' scripts belong to the stage, so the tables mustn't be reported as ready
        // before they start.
        initAI: async () => expect(DBManager.isLoaded).toBe(false),
    });
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    expect(DBManager.index).toBe(DBManager.count);
    expect(lua.calls).toEqual(expect.arrayContaining(has));
    for (const name of lacks) expect(lua.calls).not.toContain(name);
    // The effects are merged only in the second row: the first row's date is too early for them,
    // and the third never runs `loadSkills`.
    expect(onDemandModules.mergeStrEffects).toHaveBeenCalledTimes(loadLua && date === 20_211_103 ? 1 : 0);
    // The text table is read only without the Lua tables. Its `Red_Potion` is then shown with a
    // space, while the Lua run doesn't know the item.
    const name = loadLua ? 'Unknown Item' : 'Red Potion';
    expect(getItemInfo(990_010).unidentifiedDisplayName).toBe(name);
});

test('a loader that fails is reported once, and the other tables are loaded', async () => {
    PACKETVER.value = 20_211_103;
    const error = new Error('damaged');
    // The fake loader awaits this promise, so it fails with the very same error object.
    lua.answers.loadTitleTable = Promise.reject(error);
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    // A failed load must still be counted as finished, or the stage would never complete.
    expect(DBManager.index).toBe(DBManager.count);
    expect(vi.mocked(console.error).mock.calls.filter((call) => call.includes(error))).toHaveLength(1);
});

test('an interpreter that was lost on its way is loaded again', async () => {
    const { luaTableLoaders } = await import('../lua/luaTableLoaders');
    // Only the first call fails. The next one reaches the normal fake, so `lazyInit` can succeed
    // only by trying again.
    vi.spyOn(luaTableLoaders, 'createLuaVMs').mockRejectedValueOnce(new Error('lost'));
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
});

test('the machine for the data files is closed when no load needs it, including the late ones for pets', async () => {
    ConfigStore.set('releaseDatabaseLuaAfterLoad', true);
    PACKETVER.value = 20_211_102;
    const close = vi.fn();
    LuaMachines.DatabaseLua = { close } as never;
    let endPets = () => {};
    // The executor runs at once, so `endPets` already holds the real `resolve` when the test calls
    // it.
    lua.answers.loadPetInfo = new Promise((resolve) => {
        endPets = resolve;
    });
    // A machine exists, but `isLoaded` is still false, so it has to stay open.
    expect(DBManager.releaseDatabaseLua()).toBe(false);
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    // The tables are ready, but the pets, which the stage doesn't count, are still loading and
    // keep it from being idle.
    expect(DBManager.releaseDatabaseLua()).toBe(false);
    endPets();
    // The test doesn't ask for the release again: the end of the last pet load has to bring it
    // about.
    await expect.poll(() => close).toHaveBeenCalledOnce();
    expect(DBManager.releaseDatabaseLua()).toBe(false);
});
