/*
 * Runs scripts in a new LuaVM without limits and checks what passes between page and script, how
 * several runs share one interpreter, and which files a script can reach. Texts come back from Lua
 * as bytes, so they are compared with the bytes helper or decoded first. doStringSync works on the
 * main state, while each doString has a thread of its own, which lets a sync text run while others
 * wait.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { LuaVM } from './LuaVM';

let lua: LuaVM;
beforeEach(async () => {
    lua = await LuaVM.create();
});

const bytes = (text: string) => new TextEncoder().encode(text);

test('values keep their type in both directions, and texts keep their bytes', () => {
    const echo = vi.fn((value: unknown) => value);
    lua.global.set('echo', echo);
    lua.doStringSync('echo(1.5) echo(true) echo(nil) echo("\\200\\0a") echo({ 7, name = "x", inner = { [3] = 4 } })');
    expect(echo.mock.calls.map(([value]) => value)).toEqual([
        1.5,
        true,
        null,
        Uint8Array.of(200, 0, 97),
        { 1: 7, name: bytes('x'), inner: { 3: 4 } },
    ]);
    // Lists from the page keep their zero-based keys, so 5 is at list[0], whereas the Lua table
    // above came back with its 7 under key 1.
    lua.global.set('list', [5, 'b', { deep: [true] }]);
    expect(lua.doStringSync('return #echo("\\0\\0") == 2 and list[0] == 5 and list[2].deep[0]')).toBe(true);
    lua.global.set('list', undefined);
    expect(lua.global.get('list')).toBeNull();
});

test('a function of the page may run a text in the machine that calls it, and the script gets its errors', async () => {
    lua.global.set('run', (text: Uint8Array) => lua.doStringSync(new TextDecoder().decode(text)));
    expect(await lua.doString('return run("return run(\'return 1 + 1\') + 1")')).toBe(3);
    expect(lua.doStringSync('return coroutine.wrap(function() return run("return 4") end)()')).toBe(4);
    const failed = lua.doStringSync('local ok, text = pcall(run, "error(\'oh\')") return tostring(ok) .. text');
    expect(new TextDecoder().decode(failed as Uint8Array)).toMatch(/^false.*oh/s);
    expect(() => lua.doStringSync('run("x.y = 1")')).toThrow(/global 'x'.*stack traceback/s);
    await expect(lua.doString('local function f() run("x.y = 1") end f()')).rejects.toThrow(/in function 'f'/);
    expect(lua.doStringSync('return 5')).toBe(5);
});

test('several runs wait for promises of the page at once', async () => {
    const resolves: (() => void)[] = [];
    lua.global.set('fetch', () => new Promise<void>((resolve) => resolves.push(resolve)));
    const runs = ['a', 'b'].map((name) => lua.doString(`coroutine.yield(fetch()) coroutine.yield() return "${name}"`));
    await expect.poll(() => resolves).toHaveLength(2);
    expect(lua.doStringSync('return 1')).toBe(1);
    // The second run is released first, yet Promise.all gives the results in the order of the
    // calls.
    for (const resolve of resolves.reverse()) resolve();
    expect(await Promise.all(runs)).toEqual([bytes('a'), bytes('b')]);
});

test('a long run lets the page continue, but is not interrupted where it cannot pause', async () => {
    const turns = vi.fn();
    const timer = setInterval(turns, 1);
    const count = 'local n = 0 for i = 1, 3e6 do n = n + i % 2 end';
    // The callback and the metamethod run inside a further C call, and the coroutine isn't the
    // thread that the page resumed, so pauseIfDue leaves all three alone.
    const inCallback = `string.gsub("a", "a", function() ${count} end)`;
    const inMetamethod = `local _ = setmetatable({}, { __index = function() ${count} end }).x`;
    const inCoroutine = `for value in coroutine.wrap(function() ${count} coroutine.yield(n) end) do total = value end`;
    await lua.doString(`${inCallback} ${inMetamethod} ${inCoroutine}`);
    expect(lua.global.get('total')).toBe(1.5e6);
    // Forgets the timer calls so far, so that only the plain loop below can satisfy the last
    // check.
    turns.mockClear();
    expect(await lua.doString(`${count} return n`)).toBe(1.5e6);
    clearInterval(timer);
    expect(turns).toHaveBeenCalled();
});

test('scripts can read the files of their machine and nothing else', async () => {
    lua.mountFile('data/a/b.lua', bytes('return ...'));
    expect(lua.doStringSync('return io.open("data/a/b.lua"):read("*a")')).toEqual(bytes('return ...'));
    lua.doStringSync('io.open("kept.txt", "w"):write("x")');
    expect(lua.files.isFile('/kept.txt')).toBe(true);
    const other = await LuaVM.create();
    expect(other.files.isFile('/kept.txt')).toBe(false);
    // Every part must fail for the result to be false: the file doesn't exist, the input is empty,
    // and the replaced os.execute returns 0 without a command and -1 with one.
    const reached = 'return io.open("/etc/passwd") or io.read() or os.execute() ~= 0 or os.execute("true") == 0';
    expect(lua.doStringSync(reached)).toBe(false);
    expect(() => lua.doStringSync('os.exit(0)')).toThrow(/cannot end the game/);
});
