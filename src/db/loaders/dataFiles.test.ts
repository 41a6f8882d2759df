/*
 * Feeds the loaders for text, CSV, item move and BSON files with bytes made in memory, through a
 * replaced `Client.loadFile`. A test first calls `serve`, then awaits a loader and compares what
 * ended up in its listener or table. Awaiting the loader is enough, because its promise resolves
 * only after the content was read or given up.
 */
import { serialize } from 'bson';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { ItemTable } from '../tables/items/ItemTable';
import { loadBsonFile } from './loadBsonFile';
import { loadCsvTable } from './loadCsvTable';
import { loadItemMoveInfo } from './loadItemMoveInfo';
import { loadTxtTable } from './loadTxtTable';

/** From now on, every file has these parts as its content. Without parts, every file is missing. */
function serve(...parts: (string | Uint8Array<ArrayBuffer>)[]): void {
    // Strings become UTF-8, and the parts follow each other without a gap, so two BSON documents
    // look like one file that holds both.
    const bytes = parts.flatMap((part) => [...(typeof part === 'string' ? new TextEncoder().encode(part) : part)]);
    vi.spyOn(Client, 'loadFile').mockImplementation((_path, onload, onerror) => {
        // The callback runs before `loadFile` returns, and each request gets its own copy of the
        // bytes.
        if (parts.length > 0) onload?.(new Uint8Array(bytes) as never);
        else onerror?.('missing');
        return undefined;
    });
}

beforeEach(() => {
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

// Each expected record starts with the position of its first field among all fields, so the second
// record of a table with two fields has 2. In `a#b`, the `b` has no separator after it and is
// dropped. A `//` starts a comment only at the beginning of a line, which is why `v//B` stays
// whole.
test.each([
    {
        text: 'a#b#',
        fields: 1,
        records: [
            [0, 'a'],
            [1, 'b'],
        ],
    },
    { text: 'a#b', fields: 1, records: [[0, 'a']] },
    {
        text: 'kA#vA#\r\nkB#v//B#\r\n',
        fields: 2,
        records: [
            [0, 'kA', 'vA'],
            [2, 'kB', 'v//B'],
        ],
    },
    { text: '// kA#vA#\r\n1#two\nlines#\n//no#more#', fields: 2, records: [[0, '1', 'two\nlines']] },
    { text: undefined, fields: 2, records: [] },
])('reads the records of the text table $text', async ({ text, fields, records }) => {
    serve(...(text === undefined ? [] : [text]));
    const found: unknown[] = [];
    await loadTxtTable('table.txt', '#', fields, (...record) => found.push(record));
    expect(found).toEqual(records);
});

/**
 * `btoa` accepts only characters up to 255, so the text is first turned into UTF-8 bytes with one
 * character for each.
 */
const base64 = (text: string) => btoa(String.fromCharCode(...new TextEncoder().encode(text)));

// The loader takes a file for base64 if it ends with `=`, apart from white space. The four bytes
// of `Bye!` give that padding, so the last row decides how the whole file is read. `?` isn't valid
// base64 and is kept as it is. The row `3\tshort` has no column 2 and uses up no number.
test.each([
    { name: 'tabs', text: '1\tsmile\tHéhé\r\n//2\tno\tno\n3\tshort\n4\t\tBye', values: ['Héhé', 'Bye'] },
    {
        name: 'base64',
        text: `1,smile,${base64('Héhé')}\r\n2,x,?\n4,,${base64('Bye!')}\n`,
        values: ['Héhé', '?', 'Bye!'],
    },
])('message table with $name', async ({ text, values }) => {
    serve(text);
    const table: Record<number, string> = {};
    await loadCsvTable('messages.csv', table, 0, 2);
    expect(Object.values(table)).toEqual(values);
});

test('reads where each item may be moved, and ignores a short line', async () => {
    // The first item has an id and eight flags. The second has only seven flags, which makes eight
    // fields instead of nine.
    serve('// id\n990001\t1 0 1 0 0 0 0 1 // comment\n990002 1 1 1 1 1 1 1\n');
    await loadItemMoveInfo();
    expect(ItemTable[990_001]?.moveInfo).toMatchObject({ Drop: true, Exchange: false, GuildStorage: true });
    expect(ItemTable[990_002]).toBeUndefined();
    // The one warning is for the short line; the comment line and the empty end of the file cause
    // none.
    expect(console.warn).toHaveBeenCalledOnce();
});

/**
 * Everything lies under the single key `effects`, so the loader is expected to store the value of
 * that key.
 */
const one = serialize({ effects: { fire: { FilePath: 'a' }, ice: { FilePath: 'b' } } }) as Uint8Array<ArrayBuffer>;
/**
 * This document takes 15 bytes. Cut to 9, its length field promises more than the file has, and
 * the loader must reject the whole file, including the intact document before it.
 */
const other = serialize({ fire: 2 }) as Uint8Array<ArrayBuffer>;

test.each([
    { name: 'one document with one key', parts: [one], content: { fire: { FilePath: 'a' }, ice: { FilePath: 'b' } } },
    { name: 'several documents', parts: [other, other], content: { 0: { fire: 2 }, 1: { fire: 2 } } },
    { name: 'a second document cut short', parts: [one, other.slice(0, 9)], content: { old: 1 } },
    { name: 'a document without an end', parts: [new Uint8Array(4)], content: { old: 1 } },
])('BSON file: $name', async ({ parts, content }) => {
    serve(...parts);
    // The old entry shows both outcomes: it disappears when a file is read, and survives when a
    // file is damaged.
    const target = { old: 1 };
    await loadBsonFile('data.bson', target);
    expect(target).toEqual(content);
});
