/*
 * Checks the rewriting of compiled chunks with real ones, which the interpreter dumps itself. Most
 * tests damage a copy at a known offset and expect an error that names the place or the missing
 * part. The last one runs a changed chunk to see that memory stays small.
 */
import { beforeAll, expect, test } from 'vitest';
import { LuaVM } from './LuaVM';
import { rewriteLuaChunk } from './rewriteLuaChunk';

let chunk: Uint8Array;

beforeAll(async () => {
    const lua = await LuaVM.create();
    const code = 'local a = "text" return function(b) return a, b, 1.5, true, nil end';
    chunk = lua.doStringSync(`return string.dump(loadstring([[${code}]], "@a"))`) as Uint8Array;
});

test('a chunk is refused when it is cut short at any place or has less content than it says', () => {
    // The interpreter's own lengths have 4 bytes already, so the same array comes back without a
    // copy.
    expect(rewriteLuaChunk(chunk)).toBe(chunk);
    for (let length = 4; length < chunk.length; length++) {
        expect(() => rewriteLuaChunk(chunk.subarray(0, length)), `${length} bytes`).toThrow(/at offset \d+/);
    }
});

/**
 * The offset of the main function's instruction count: a header of 12 bytes, the name (4 + 3 bytes), then lines and
 * sizes (12).
 */
const CODE_SIZE_AT = 12 + 4 + 3 + 12;

// The offsets follow the layout: the name's final zero is at 18, the parameter count at 28, and
// the highest byte of the instruction count, which holds its sign, at 34.
test.each([
    { name: 'another version', at: 4, value: 0x52, expected: 'found 82 at offset 4' },
    { name: 'big-endian numbers', at: 6, value: 0, expected: 'found 0 at offset 6' },
    { name: 'lengths of 2 bytes', at: 8, value: 2, expected: 'found 2 at offset 8' },
    { name: 'a name without its end', at: 18, value: 0x61, expected: 'a source name that ends with a zero' },
    { name: 'more parameters than room', at: CODE_SIZE_AT - 3, value: 200, expected: 'a stack that holds' },
    { name: 'a negative count', at: CODE_SIZE_AT + 3, value: 0xff, expected: 'expected instructions' },
    { name: 'code without a return', at: CODE_SIZE_AT, value: 1, expected: 'code that ends with a return' },
])('refuses a damaged chunk: $name', ({ at, value, expected }) => {
    expect(() => rewriteLuaChunk(chunk.slice().fill(value, at, at + 1))).toThrow(expected);
});

test('refuses a constant text without a length, which would crash the interpreter', () => {
    // Finds the constant "text": type 4, a length of 5 with the final zero, then "t" after the
    // four length bytes.
    const textAt = chunk.findIndex((_, at) => chunk[at] === 4 && chunk[at + 1] === 5 && chunk[at + 5] === 0x74);
    expect(() => rewriteLuaChunk(chunk.slice().fill(0, textAt + 1, textAt + 2))).toThrow('expected a text');
});

test('a table with a false size of millions of entries gets memory only for its real ones', async () => {
    const lua = await LuaVM.create();
    const code = 'local list = { 4, 5, 6 } return list[3] == 6 and collectgarbage("count") < 1024';
    const greedy = lua.doStringSync(`return string.dump(loadstring([[${code}]], "@a"))`) as Uint8Array;
    // The highest byte of the first instruction, which creates the table. 0x50 gives the size hint
    // an exponent of 20, so at least 8 * 2 ** 19 = 4,194,304 entries.
    greedy[CODE_SIZE_AT + 7] = 0x50;
    lua.mountFile('greedy.lub', greedy);
    expect(await lua.doFile('greedy.lub')).toBe(true);
    // The hint may be removed only in a copy, so the mounted bytes keep it.
    expect(greedy[CODE_SIZE_AT + 7]).toBe(0x50);
});
