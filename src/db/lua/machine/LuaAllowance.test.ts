/*
 * Runs scripts that would never end and checks that the budget stops them in both ways of running
 * a text, without using up the budget of the next run.
 */
import { beforeEach, expect, test } from 'vitest';
import { LuaModuleLoader } from '../modules/LuaModuleLoader';
import { LuaVM } from './LuaVM';

/**
 * With endless time only the instructions count, so the results don't depend on the computer's
 * speed.
 */
const BUDGET = { instructions: 200_000, ms: Infinity };
const HALF_THE_BUDGET = 'for i = 1, 100000 do end';

let lua: LuaVM;
beforeEach(async () => {
    lua = LuaModuleLoader.setup(await LuaVM.create({ sync: BUDGET, async: BUDGET }));
    // This text draws on the budget of the script that calls it, so about two calls use up
    // everything.
    lua.global.set('nested', () => lua.doStringSync(HALF_THE_BUDGET));
});

test.each([
    'while true do end',
    'while true do pcall(function() while true do end end) end',
    'while true do xpcall(function() while true do end end, tostring) end',
    'while true do coroutine.resume(coroutine.create(function() while true do end end)) end',
    'while true do pcall(nested) end',
    'debug.sethook() while true do end',
    'debug.sethook(function() end, "l") while true do end',
    'xpcall(error, function() while true do end end) return 1',
    'xpcall(function() while true do end end, function() while true do end end) return 1',
])('"%s" is stopped at its limit, and the next run has the full limits again', async (text) => {
    expect(() => lua.doStringSync(text)).toThrow(/run for too long/);
    await expect(lua.doString(text)).rejects.toThrow(/run for too long/);
    // Each run takes about 100,000 of 200,000 instructions, so a budget shared by the three runs
    // would be spent in the third.
    for (let run = 0; run < 3; run++) expect(lua.doStringSync(`${HALF_THE_BUDGET} return 1`)).toBe(1);
});

test('within the limits, the error handler of xpcall gets the error and its result is used', () => {
    const text = 'return select(2, xpcall(function() error(20, 0) end, function(n) return n + 1 end))';
    expect(lua.doStringSync(text)).toBe(21);
});

test('a file that does nothing but pause is stopped too', async () => {
    // Each pause costs 5,000 instructions: 40 pauses leave 0, which still passes, and the next one
    // ends the script.
    await expect(lua.doString('while true do coroutine.yield() end')).rejects.toThrow(/run for too long/);
});

test('a loop that spends its time in functions of the page is stopped too', async () => {
    const budget = { instructions: Infinity, ms: 20 };
    const timed = await LuaVM.create({ sync: budget, async: budget });
    timed.global.set('look', () => [1, 2, 3]);
    expect(() => timed.doStringSync('while true do look() end')).toThrow(/run for too long/);
});
