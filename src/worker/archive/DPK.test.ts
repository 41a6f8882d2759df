/*
 * Checks the archive reader against archives that the sample writers build in memory. One group
 * opens whole archives and reads entries by name, another damages an archive at a known byte and
 * expects `load` to throw, and the last gives stored bytes straight to `decodeEntry`, which must
 * log the reason and not deliver. The damaged archives are mostly copies of `good` with a few
 * bytes replaced, so their positions depend on the header's layout.
 */
import { zlibSync } from 'fflate';
import { beforeAll, expect, test, vi } from 'vitest';
import {
    concat,
    type DpkRecord,
    type DpkVersion,
    encodeName,
    writeDirectory,
    writeDpk,
    writeFileTable,
    writeHeader,
} from '../../../tools/sample-game/writers/writeDpk';
import { createMemoryFile, createSyncFile, installFileReaderSync } from '../../../tools/syncFile';
import type { FoundRecord } from './DirectoryIndex';
import { DPK } from './DPK';

// `load` reads synchronously, and browsers offer FileReaderSync just in workers, so a substitute
// has to be there before a test opens an archive.
beforeAll(installFileReaderSync);

const bytesOf = (text: string) => new TextEncoder().encode(text);

/**
 * Describes an empty file at the start of the archive unless `fields` says otherwise.
 */
const record = (name: string, fields: Partial<DpkRecord> = {}): DpkRecord => ({
    name: encodeName(name),
    packSize: 0,
    storedSize: 0,
    realSize: 0,
    type: 1,
    offset: 0,
    ...fields,
});

function open(bytes: Uint8Array): DPK {
    const archive = new DPK();
    archive.load(createMemoryFile('data.dpk', bytes));
    return archive;
}

/**
 * Writes a header and a directory without any content, with the table right after the header. That
 * is enough to test what `load` makes of the records.
 */
function writeArchive(version: DpkVersion, records: readonly DpkRecord[]): Uint8Array<ArrayBuffer> {
    const table = writeFileTable(version, writeDirectory(version, records));
    return concat([writeHeader(version, records.length, 0), table]);
}

async function readText(archive: DPK, name: string): Promise<string> {
    // A name that isn't found makes the returned promise reject, so a failed search fails the
    // test.
    return new TextDecoder().decode(await archive.readEntry(archive.search(name)!));
}

test('reads entries by names in any letter case, and lists the names as they are', async () => {
    const archive = open(
        writeDpk(
            new Map([
                ['data\\Map.txt', bytesOf('map')],
                ['data\\몬스터\\Ä.txt', bytesOf('monster')],
                ['data\\Àü\\Ä.txt', bytesOf('page')],
            ]),
        ),
    );
    expect(await readText(archive, 'DATA\\mAP.txt')).toBe('map');
    expect(await readText(archive, 'data\\몬스터\\ä.txt')).toBe('monster');
    expect(await readText(archive, 'data\\àÜ\\Ä.TXT')).toBe('page');
    // The start of a name is not a match, although `data\Map.txt` begins with it.
    expect(archive.search('data\\map')).toBeNull();
    // The list keeps the letter case and the order of the records, with a NUL after each name.
    expect(archive.table.data).toBe('data\\Map.txt\0data\\몬스터\\Ä.txt\0data\\Àü\\Ä.txt\0');
});

test('a later record replaces one whose name differs in the case of ASCII letters', async () => {
    const archive = open(
        writeDpk(
            new Map([
                ['data\\a.txt', bytesOf('old')],
                ['data\\A.txt', bytesOf('new')],
            ]),
        ),
    );
    expect(await readText(archive, 'data\\a.txt')).toBe('new');
});

// With both files present, each name finds its own. With just one, the other name still leads to
// it, but `isExact` tells the caller that the match is a loose one.
test('Korean names whose bytes look like upper and lower case of one letter are different files', async () => {
    const [pine, number] = ['data\\¼Ö.txt', 'data\\¼ö.txt'];
    const both = open(
        writeDpk(
            new Map([
                [pine, bytesOf('pine')],
                [number, bytesOf('number')],
            ]),
        ),
    );
    expect([await readText(both, pine), await readText(both, number)]).toEqual(['pine', 'number']);
    expect(both.search(pine)!.isExact).toBe(true);
    expect(open(writeDpk(new Map([[number, bytesOf('number')]]))).search(pine)).toMatchObject({ isExact: false });
});

test('an archive can be larger than four gigabytes', async () => {
    const content = bytesOf('far away');
    const packed = zlibSync(content);
    // Just too large for 32 bits. In version 0x300 the header stores the table's position in two
    // halves, so `load` has to add the upper one times 2 ** 32.
    const offset = 2 ** 32 + 5;
    const tablePosition = offset + packed.length;
    const fields = { packSize: packed.length, storedSize: packed.length, realSize: content.length, offset };
    const table = writeFileTable(0x300, writeDirectory(0x300, [record('far.txt', fields)]));
    const tail = concat([packed, table]);
    // Positions are counted from the end of the 46 byte header.
    const tailStart = 46 + offset;
    const header = writeHeader(0x300, 1, tablePosition);
    // Makes up the bytes of the requested range, so the gap of four gigabytes is never allocated.
    // A read that starts in the header gets the header, and others get a part of the tail.
    const file = createSyncFile('main.dpk', tailStart + tail.length, (start, end) =>
        start < 46 ? Uint8Array.from(header) : tail.slice(start - tailStart, end - tailStart),
    );
    const archive = new DPK();
    archive.load(file);
    expect(await readText(archive, 'far.txt')).toBe('far away');
});

const good = writeDpk(new Map([['data\\a.txt', bytesOf('a')]]));
/**
 * Replaces bytes in a copy, so that `good` stays intact for the other cases.
 */
const patched = (at: number, ...bytes: number[]) => {
    const archive = good.slice();
    archive.set(bytes, at);
    return archive;
};
/**
 * The table's position is a little-endian number at byte 30, after two texts of 15 bytes. At
 * `tableAt` come four bytes of packed size, four of unpacked size, and the packed directory.
 */
const tableAt = 46 + new DataView(good.buffer).getUint32(30, true);
/**
 * The count in the header is free to disagree with the directory, which some cases need.
 */
const directoryOf = (count: number, directory: Uint8Array) =>
    concat([writeHeader(0x300, count, 0), writeFileTable(0x300, directory)]);

// Some faults sit right at a limit. The bytes 1, 0, 0, 0x10 make a size of 0x10000001, one more
// than the 256 MiB allowed. Setting the top byte of the size to 8 gives about 128 MiB, which
// passes that limit but is far more than the few packed bytes can hold. The count at byte 38 is
// stored 7 too high in version 0x200, so a 6 there falls below zero.
test.each([
    { fault: 'an empty file', bytes: new Uint8Array(), message: 'Invalid DPK read bounds' },
    { fault: 'no archive', bytes: patched(0, 0x50, 0x4b), message: 'Unsupported DPK header' },
    { fault: 'an unknown version', bytes: patched(42, 3), message: 'Unsupported DPK header' },
    { fault: 'a table cut off', bytes: good.slice(0, -1), message: 'Invalid DPK read bounds' },
    { fault: 'a huge directory', bytes: patched(tableAt + 4, 1, 0, 0, 0x10), message: 'DPK directory is too large' },
    { fault: 'a directory that claims too much', bytes: patched(tableAt + 7, 8), message: 'bytes cannot hold' },
    { fault: 'a broken stream', bytes: patched(tableAt + 8, 0), message: 'invalid zlib data' },
    { fault: 'a count below zero', bytes: patched(38, 6), message: 'Invalid DPK directory' },
    { fault: 'more records than fit', bytes: directoryOf(3, new Uint8Array(60)), message: 'Truncated DPK directory' },
    {
        fault: 'a record cut off',
        bytes: directoryOf(2, writeDirectory(0x300, [record('a.txt'), record('b')]).slice(0, -2)),
        message: 'Truncated DPK entry',
    },
    {
        fault: 'a file outside',
        bytes: writeArchive(0x200, [record('a.txt', { storedSize: 5000 })]),
        message: 'DPK entry lies outside its archive',
    },
    {
        fault: 'more packed than stored',
        bytes: writeArchive(0x300, [record('a.txt', { packSize: 9, storedSize: 8 })]),
        message: 'DPK entry lies outside its archive',
    },
])('refuses $fault', ({ bytes, message }) => {
    expect(() => open(bytes)).toThrow(message);
});

test('opens what the format allows', () => {
    // The name has 13 letters, and two NULs fill the field of 15 bytes. They must not become part
    // of the signature.
    const eventHorizon = patched(0, ...bytesOf('Event Horizon'), 0, 0);
    expect(open(eventHorizon).header.signature).toBe('Event Horizon');
    const empty = open(writeArchive(0x200, []));
    expect([empty.search('a'), empty.search(''), empty.table.data]).toEqual([null, null, '']);
    // The offset of a folder lies far outside the archive, but it has no content to read, so it
    // isn't refused as a file would be.
    expect(open(writeArchive(0x300, [record('folder', { type: 0, offset: 9e9 })])).search('folder')?.type).toBe(0);
});

/**
 * 800 bytes of repeated text, which shrink to a short stream.
 */
const text = bytesOf('content '.repeat(100));
const packedText = zlibSync(text);
/**
 * Describes `packedText` correctly, so that a case differs just in the fields it names.
 */
const entry = (fields: Partial<FoundRecord>): FoundRecord => ({
    filename: 'data\\a.txt',
    isExact: true,
    pack_size: packedText.length,
    length_aligned: packedText.length,
    real_size: text.length,
    type: 1,
    offset: 0,
    ...fields,
});

// The cases stop at different steps. Six bytes are below the minimum for a stream, and a size of 2
// ** 31 is refused before a buffer is made. Zeros pass the check of the first byte and fail while
// unpacking, whereas 0x1f is turned away by that check. Type 9 is 8 + 1 and has neither encryption
// bit, while type 3 is 2 + 1, so its bytes are deciphered first.
test.each([
    { fault: 'an unfinished stream', stored: packedText.slice(0, -8), fields: {}, log: 'Failed to decode entry' },
    { fault: 'a stream of a header only', stored: packedText.slice(0, 6), fields: {}, log: 'Failed to decode entry' },
    { fault: 'a size beyond its bytes', stored: packedText, fields: { real_size: 2 ** 31 }, log: 'bytes cannot hold' },
    { fault: 'zeros', stored: new Uint8Array(40), fields: {}, log: 'Failed to decode entry' },
    { fault: 'another cipher', stored: Uint8Array.of(0x1f, 1, 2), fields: {}, log: 'new encryption method' },
    { fault: 'unknown flags', stored: packedText, fields: { type: 9 }, log: 'Unsupported encryption flag (9)' },
    {
        fault: 'blocks shuffled in an unknown way',
        stored: new Uint8Array(400),
        fields: { type: 3, length_aligned: 400 },
        log: 'Failed to decode entry',
    },
])('returns nothing for an entry with $fault', ({ stored, fields, log }) => {
    // One mock takes both channels, because some reasons are logged as warnings and others as
    // errors.
    const report = vi.fn();
    vi.spyOn(console, 'warn').mockImplementation(report);
    vi.spyOn(console, 'error').mockImplementation(report);
    const deliver = vi.fn();
    // Decryption changes the bytes in place, so each case passes a copy. No archive has to be
    // loaded for this, as the entry brings all that is needed.
    new DPK().decodeEntry(stored.slice(), entry(fields), deliver);
    expect(deliver).not.toHaveBeenCalled();
    // Joining turns an error object into its message, so the reason inside it can be found as
    // well.
    expect(report.mock.calls.flat().join(' ')).toContain(log);
    vi.restoreAllMocks();
});
