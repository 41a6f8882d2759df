/*
 * Checks how Lua scripts find, fetch, cache and run files, using the loader's public functions and
 * real machines. `Client.loadFile` is replaced by a mock that answers from the `files` table, and
 * web pages come from a `urlFetcher` passed to `configure`. The cache and the settings are shared
 * by all machines, so both are reset before each test and a new machine is created. Several tests
 * compare the paths in `asked()` to tell a remembered answer from a new request.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../../core/files/Client';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { LuaPrelude } from '../machine/LuaPrelude';
import { LuaVM } from '../machine/LuaVM';
import { LuaModuleLoader as loader } from './LuaModuleLoader';

const files: Record<string, string | undefined> = {};
const bytes = (text: string) => new TextEncoder().encode(text);
let lua: LuaVM;

beforeEach(async () => {
    for (const path of Object.keys(files)) delete files[path];
    // The content is looked up at the time of the request, but the answer comes in a later task. A
    // test can therefore change settings while a load is still under way.
    vi.spyOn(Client, 'loadFile').mockImplementation((path, onload, onerror) => {
        const text = files[path];
        setTimeout(() => (text === undefined ? onerror?.('missing') : onload?.(bytes(text) as never)));
        return undefined;
    });
    loader.resetConfig();
    // Has to run after the mock is in place, because it records the current `Client.loadFile`.
    // Otherwise the first load would take the mock for a replaced loader and renew the file side.
    loader.clearCache();
    // `resetConfig` doesn't write to the `ConfigStore`, so an address set by an earlier test must
    // be emptied here.
    ConfigStore.set('luaRemoteBaseUrl', '');
    lua = loader.setup(await LuaVM.create());
});
afterEach(() => vi.restoreAllMocks());

/**
 * Paths requested from the client in the current test, in order and with repeats.
 */
const asked = () => vi.mocked(Client.loadFile).mock.calls.map(([path]) => path);

const DATA = 'data/luafiles514/lua files';

test('a module is searched in all folders, and in the data folders compiled files come first', () => {
    ConfigStore.set('luaRemoteBaseUrl', 'https://host/lua/');
    expect(loader.resolveCandidates('a.b')).toEqual([
        ...['a/b.lua', 'a/b.lub', 'a/b/init.lua', 'a/b/init.lub', 'AI/a/b.lua', 'AI/a/b.lub'],
        ...['AI/USER_AI/a/b.lua', 'AI/USER_AI/a/b.lub', 'System/a/b.lub', 'System/a/b.lua'],
        ...['SystemEN/a/b.lub', 'SystemEN/a/b.lua', `${DATA}/a/b.lub`, `${DATA}/a/b.lua`],
        ...['https://host/lua/a/b.lua', 'https://host/lua/a/b.lub'],
    ]);
    // Without a base address no web candidates are added. A name that ends in `.lub` is tried with
    // this ending in all folders before `.lua` gets its turn.
    ConfigStore.set('luaRemoteBaseUrl', '');
    expect(loader.resolveFileCandidates('.\\x.lub')).toEqual([
        ...['x.lub', 'x/init.lub', 'AI/x.lub', 'AI/USER_AI/x.lub', 'System/x.lub', 'SystemEN/x.lub', `${DATA}/x.lub`],
        ...['x.lua', 'x/init.lua', 'AI/x.lua', 'AI/USER_AI/x.lua', 'System/x.lua', 'SystemEN/x.lua', `${DATA}/x.lua`],
    ]);
    // A full address is tried as it stands before endings are added. With a query, as in the next
    // check, no ending is added.
    expect(loader.resolveCandidates('http://h/m')).toEqual(['http://h/m', 'http://h/m.lua', 'http://h/m.lub']);
    expect(loader.resolveCandidates('http://h/m?v=1')).toEqual(['http://h/m?v=1']);
    expect(loader.toMemfsPath('HTTP://h:80//m?v=1')).toBe('/__remote__/http/h_80/m_v=1');
});

test('dependencies of a script are found in its calls, but not in comments', () => {
    const code = `require "a" require('b') -- require "no"
        --[==[ dofile("no") ]==] dofile [[c.lua]] pcall(require, 'd') require("AI/Timeouts")
        require("e" .. x) unrequire "no" loadfile ( "f" ) require "a"`;
    // The repeated `a` is listed once, and `"e" .. x` is left out because its value is known only
    // at run time. `d` comes last although it stands before `f` in the script: names passed
    // through `pcall` follow those of direct calls.
    expect(loader.extractDependencies(code)).toEqual([
        { type: 'require', target: 'a' },
        { type: 'require', target: 'b' },
        { type: 'dofile', target: 'c.lua' },
        { type: 'loadfile', target: 'f' },
        { type: 'require', target: 'd' },
    ]);
});

test('a run that may wait fetches required files, even inside a protected call', async () => {
    // Starts with a byte order mark, which must not break compilation. `module_count` counts how
    // often the file is executed, and `...` holds the module name.
    files['System/m.lua'] = '\ufeffmodule_count = (module_count or 0) + 1 return { name = ..., x = require("n") }';
    files['n/init.lua'] = 'module("n", package.seeall) y = 4';
    // The name is in a variable, so scanning the script for literal names can't find it, and the
    // file has to be fetched while the script runs.
    const run = `local name = "m" local ok, m = pcall(require, name)
        return tostring(ok) .. m.name .. m.x.y .. n.y .. module_count .. tostring(m == require(name))`;
    // The text is made of `true`, the name `m`, 4 from `m.x.y`, 4 from `n.y`, a count of 1 and
    // `true` for the same table on the second `require`.
    expect(await Promise.all([lua.doString(run), lua.doString(run)])).toEqual([
        bytes('truem441true'),
        expect.anything(),
    ]);
    expect(asked().filter((path) => path === 'System/m.lua')).toHaveLength(1);
    const caught = await lua.doString(`return select(2, xpcall(function() require("none") end, function(text)
        return "handled: " .. text end))`);
    expect(new TextDecoder().decode(caught as Uint8Array)).toMatch(
        /handled: .*module 'none' not found:\n\tno field package.preload\['none'\]\n\tno file 'none.lua'/,
    );
    // From here on no request may be added: a synchronous run can't wait for a file, and `none` is
    // already known to be missing.
    const count = asked().length;
    expect(() => lua.doStringSync('require("other")')).toThrow(/module 'other' not found.*no file 'other.lua'/s);
    expect(() => lua.doStringSync('require("none")')).toThrow(/not found/);
    await expect(lua.doString('require("none")')).rejects.toThrow(/not found/);
    expect(asked()).toHaveLength(count);
});

test('the functions that find files behave like those of the standard library', async () => {
    loader.registerModuleBuffer('self.lua', 'return require("self")', lua);
    loader.registerModuleBuffer('faulty.lua', 'return = 1', lua);
    // A loader added by a script. It returns a function for the name `own` and nothing for other
    // names.
    lua.doStringSync('own = function(name) if name == "own" then return function() return 7 end end end');
    lua.doStringSync('table.insert(package.loaders, own)');
    // Running the prelude a second time must keep the added loader without adding its own again,
    // which the count of 3 below confirms.
    lua.doStringSync(LuaPrelude);
    for (const run of ['doString', 'doStringSync'] as const) {
        const text = async (code: string) => {
            // A `pcall` at the end of the list contributes all its results, so one text shows both
            // the status and the value or message.
            const result = await lua[run](`local list = { ${code} } for i = 1, #list do list[i] = tostring(list[i]) end
                return table.concat(list, " ")`);
            return new TextDecoder().decode(result as Uint8Array);
        };
        expect(await text('pcall(require, "self")')).toMatch(/^false .*loop or previous error loading module 'self'/);
        // After the failed load the module must not stay marked as loaded, or a later `require`
        // would return a useless value.
        expect(await text('package.loaded.self or "free"')).toBe('free');
        expect(await text('pcall(require, "faulty")')).toMatch(/error loading module 'faulty' from file 'faulty.lua':/);
        expect(await text('require("own"), pcall(tonumber, "5")')).toBe('7 true 5');
        expect(await text('pcall(setmetatable({}, { __call = function(_, x) return x + 1 end }), 2)')).toBe('true 3');
        expect(await text('pcall(5)')).toMatch(/^false attempt to call a number value/);
        expect(await text('pcall(require)')).toMatch(/string expected, got no value/);
        expect(await text('loadfile("none") or "missing", #package.loaders')).toBe('missing 3');
    }
});

test('files run in order, but none when one is missing', async () => {
    files['AI/Util.lua'] = 'log = (log or "") .. "u"';
    files['AI/AI.lua'] = 'dofile("./AI/Util.lua") log = log .. "a"';
    // `AI/Util.lua` exists, but it must not run, since the second file is missing. The empty `log`
    // below proves this.
    await expect(loader.loadAndExecuteFiles(lua, ['AI/Util.lua', 'AI/None.lua'])).rejects.toMatchObject({
        code: 'LUA_FILE_NOT_FOUND',
        message: expect.stringContaining(`"AI/None.lua":\n\tno file 'AI/None.lua'`),
    });
    expect(lua.global.get('log')).toBeNull();
    await loader.loadAndExecuteFiles(lua, ['AI/Util.lua', 'AI/AI.lua']);
    // `AI/Util.lua` adds the first `u`. `AI/AI.lua` then runs it again through `dofile`, which
    // doesn't remember files as `require` does, and adds `a`.
    expect(lua.global.get('log')).toEqual(bytes('uua'));
    files['AI/Bad.lua'] = 'nothing()';
    const failure = await loader.loadAndExecuteFiles(lua, ['AI/Bad.lua']).catch((error) => error);
    // An error raised by a running script carries no code, so callers can tell it from a missing
    // file.
    expect(failure.code).toBeUndefined();
});

test('a missing file is requested again only when the answer may have changed', async () => {
    const options = { preloadNested: false };
    const fetchAgain = () => loader.fetchModuleAsync(lua, 'late', './?.lua', options);
    expect((await fetchAgain()).found).toBe(false);
    files['late.lua'] = 'return 1';
    // The file exists by now, but its failure is remembered, so the client isn't asked a second
    // time.
    expect((await fetchAgain()).found).toBe(false);
    expect(asked()).toEqual(['late.lua']);
    loader.clearCache();
    expect(await fetchAgain()).toMatchObject({ found: true, source: 'vfs', memfsPath: '/late.lua' });
    expect(await loader.fetchModuleAsync(lua, 'x', './?.lua', options)).toMatchObject({ found: false });
    // A new `vfsLoader` may know other files, so setting it clears the remembered failure of
    // `x.lua`. The `null` for other paths counts as missing.
    loader.configure({ vfsLoader: async (path) => (path === 'x.lua' ? 'return 2' : null) });
    expect(await loader.requireAsync(lua, 'x')).toBe(2);
});

test('instead of a damaged file, the next one is used, however often it is requested', async () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    // The first file has the signature of compiled Lua but is cut short, so the search has to go
    // on to the `.lua` file.
    Object.assign(files, { 'System/m.lub': '\u001bLuaQ cut sho', 'System/m.lua': 'return 7' });
    expect(await lua.doString('return require("m")')).toBe(7);
    const other = loader.setup(await LuaVM.create());
    // A synchronous run on a second machine can't fetch anything, so the 7 comes from the shared
    // cache. The damaged file is neither requested nor reported again.
    expect(other.doStringSync('return require("m")')).toBe(7);
    expect(asked().filter((path) => path === 'System/m.lub')).toHaveLength(1);
    expect(console.warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('"System/m.lub" is damaged'));
});

test('a file that loads while the settings change is used once but not cached', async () => {
    files['old.lua'] = 'return "old"';
    const loading = loader.loadVfsCandidate('old.lua');
    // The request has already been sent with the old content. Clearing now makes its result
    // outdated for the cache, but the waiting caller still gets it.
    loader.clearCache();
    expect(await loading).toEqual(bytes('return "old"'));
    await loader.loadVfsCandidate('old.lua');
    expect(asked()).toEqual(['old.lua', 'old.lua']);
});

test('a module from another address runs, and a web page in its place is skipped', async () => {
    const urlFetcher = vi.fn((address: string) => (address.endsWith('.lua') ? 'return 5' : ' <!DOCTYPE html><p>'));
    loader.configure({ urlFetcher });
    expect(await lua.doString('return require("https://host/m")')).toBe(5);
    loader.configure({ urlFetcher: () => '<html>' });
    await expect(lua.doString('return require("https://host/n.lua")')).rejects.toThrow(
        "no file 'https://host/n.lua' (Server returned HTML page instead of Lua/LUB module)",
    );
});
