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

type Callback = (result?: unknown) => void;

/** Names of the loaders that were called, and those whose end a test holds back. */
const lua = vi.hoisted(() => ({ calls: [] as string[], held: {} as Record<string, Callback | undefined> }));

vi.mock('../lua/luaTableLoaders', () => {
    const loader = (name: string) => {
        const load = (...args: unknown[]) => {
            lua.calls.push(name);
            const callbacks = args.filter((argument): argument is Callback => typeof argument === 'function');
            if (name === 'loadLuaKeyValueTable') callbacks[2]?.();
            const done = () => callbacks[name === 'loadLuaKeyValueTable' || name === 'tryLoadLuaAliases' ? 1 : 0]?.();
            if (name === 'extractLuaTable') callbacks[1]?.();
            else if (name in lua.held) lua.held[name] = done;
            else done();
        };
        return load;
    };
    const own = { createLuaVMs: async () => {}, clearModuleCache: () => {} };
    const luaTableLoaders = new Proxy(own, {
        get: (target, name: string) => target[name as keyof typeof own] ?? loader(name),
    });
    return { luaTableLoaders };
});

const files: Record<string, string | undefined> = {};
/** While set, files wait until they are answered. */
let waiting: (() => void)[] | undefined;

beforeEach(() => {
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    vi.spyOn(Client, 'loadFile').mockImplementation((path, onload, onerror) => {
        const text = files[path];
        const answer = () =>
            text === undefined ? onerror?.('missing') : onload?.(new TextEncoder().encode(text) as never);
        if (waiting) waiting.push(answer);
        else answer();
        return undefined;
    });
    lua.calls.length = 0;
    lua.held = {};
    waiting = undefined;
    Object.assign(DBManager, { isLoaded: false, onProgress: undefined, onReady: undefined });
    ConfigStore.set('loadLua', true);
});
afterEach(() => vi.restoreAllMocks());

const answerAll = () => {
    for (const answer of waiting?.splice(0) ?? []) answer();
};

test('the first stage fills its tables and takes missing files as they are', () => {
    files['data/mapnametable.txt'] = 'prontera.rsw#Prontera#\n';
    files['data/mp3nametable.txt'] = 'prontera.rsw#bgm\\08.mp3#\n';
    files['data/msgstringtable.csv'] = '1\tHello\n2\tWorld\n';
    const onProgress = vi.fn();
    const onReady = vi.fn(() => expect(getMessage(1)).toBe('World'));
    Object.assign(DBManager, { onProgress, onReady });
    DBManager.init();
    expect(onProgress.mock.calls).toEqual([1, 2, 3, 4].map((done) => [done, 4]));
    expect(onReady).toHaveBeenCalledOnce();
    expect(getMap('prontera.gat')).toEqual({ name: 'Prontera', mp3: 'bgm\\08.mp3' });
});

test('after a change of server, the first stage takes new files and ignores the ends of old loads', () => {
    const remove = vi.spyOn(MemoryManager, 'remove');
    const onReady = vi.fn();
    DBManager.onReady = onReady;
    waiting = [];
    DBManager.init();
    const earlier = waiting.splice(0);
    DBManager.init();
    expect(remove).toHaveBeenCalledWith(undefined, 'data/msgstringtable.txt');
    for (const answer of earlier) answer();
    expect(onReady).not.toHaveBeenCalled();
    answerAll();
    answerAll();
    expect(onReady).toHaveBeenCalledOnce();
});

test.each([
    { date: 20_211_102, loadLua: true, has: ['loadItemReformFile', 'loadPetInfo'], lacks: ['loadEnchantListFile'] },
    { date: 20_211_103, loadLua: true, has: ['loadEnchantListFile', 'loadSkillInfoList'], lacks: [] },
    { date: 20_211_103, loadLua: false, has: ['loadWorldMapInfo', 'loadTownInfoFile'], lacks: ['loadSkillInfoList'] },
])('client date $date, Lua tables: $loadLua', async ({ date, loadLua, has, lacks }) => {
    PACKETVER.value = date;
    ConfigStore.set('loadLua', loadLua);
    files['data/num2itemdisplaynametable.txt'] = '990010#Red_Potion#';
    onDemandModules.mergeStrEffects = vi.fn();
    onDemandModules.loadAIDriver = async () => ({
        initAI: (done) => {
            expect(DBManager.isLoaded).toBe(false);
            done();
        },
    });
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    expect(DBManager.index).toBe(DBManager.count);
    expect(lua.calls).toEqual(expect.arrayContaining(has));
    for (const name of lacks) expect(lua.calls).not.toContain(name);
    expect(onDemandModules.mergeStrEffects).toHaveBeenCalledTimes(loadLua && date === 20_211_103 ? 1 : 0);
    const name = loadLua ? 'Unknown Item' : 'Red Potion';
    expect(getItemInfo(990_010).unidentifiedDisplayName).toBe(name);
});

test('the machine of the data files is closed once no load needs it, the late ones of the pets included', async () => {
    ConfigStore.set('releaseDatabaseLuaAfterLoad', true);
    PACKETVER.value = 20_211_102;
    const close = vi.fn();
    LuaMachines.DatabaseLua = { close } as never;
    lua.held = { loadPetInfo: undefined };
    expect(DBManager.releaseDatabaseLua()).toBe(false);
    await DBManager.lazyInit();
    await expect.poll(() => DBManager.isLoaded).toBe(true);
    expect(DBManager.releaseDatabaseLua()).toBe(false);
    lua.held.loadPetInfo?.();
    await expect.poll(() => close).toHaveBeenCalledOnce();
    expect(DBManager.releaseDatabaseLua()).toBe(false);
});
