/*
 * Measures three properties of opening an archive: its time against merely inflating the
 * directory, the cost of a look-up as the number of entries grows, and the bytes read and kept for
 * a very large file. Generated names become a packed table, which is opened from memory for the
 * timings and from a sparse file on disk for the byte counts. All three measurements share one
 * list of 100,000 names.
 */
import { closeSync, ftruncateSync, mkdtempSync, openSync, readSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { unzlibSync } from 'fflate';
import { DPK } from '../src/worker/archive/DPK';
import {
    concat,
    type DpkRecord,
    encodeName,
    writeDirectory,
    writeFileTable,
    writeHeader,
} from '../tools/sample-game/writers/writeDpk';
import { createMemoryFile, createSyncFile, installFileReaderSync } from '../tools/syncFile';

const VERSION = 0x300;
const HEADER_BYTES = 46;
const TABLE_HEAD_BYTES = 12;
const RECORD_BYTES = 21;
const ROUNDS = 30;
const LOOKUPS = 100_000;
const FOLDERS = [
    'data\\texture\\effect\\',
    'data\\texture\\À¯ÀúÀÎÅÍÆäÀÌ½º\\item\\',
    'data\\sprite\\¸ó½ºÅÍ\\',
    'data\\sprite\\¾ÆÀÌÅÛ\\',
    'data\\model\\prontera\\',
    'data\\wav\\',
];

/** Names as varied as those of a real archive, the same in every run. */
function makeNames(count: number): string[] {
    let seed = 1;
    return Array.from({ length: count }, (_, i) => {
        // The unsigned shift keeps the seed a non-negative integer below 2 ** 31. The first step
        // gives 1103527590 >>> 1 = 551763795.
        seed = (Math.imul(seed, 1103515245) + 12345) >>> 1;
        // The index at the end keeps names distinct even if a seed should come twice.
        return `${FOLDERS[i % FOLDERS.length]}${seed.toString(36)}_${i}.bmp`;
    });
}

/**
 * Entries have no content, since the measurements only open the directory and search it.
 */
const makeRecords = (names: readonly string[]): DpkRecord[] =>
    names.map((name) => ({ name: encodeName(name), packSize: 0, storedSize: 0, realSize: 0, type: 1, offset: 0 }));

function makeArchive(names: readonly string[]) {
    const table = writeFileTable(VERSION, writeDirectory(VERSION, makeRecords(names)));
    return { header: writeHeader(VERSION, names.length, 0), table };
}

/** The time of the round that other work on the machine disturbed least. */
const fastest = (timesMs: readonly number[]) => Math.min(...timesMs);

function time(task: () => void): number {
    const start = performance.now();
    task();
    return performance.now() - start;
}

function openArchive(file: File): DPK {
    const archive = new DPK();
    archive.load(file);
    return archive;
}

function openMemoryArchive(names: readonly string[]): DPK {
    const { header, table } = makeArchive(names);
    return openArchive(createMemoryFile('data.dpk', concat([header, table])));
}

function compareOpening(names: readonly string[]): void {
    const { header, table } = makeArchive(names);
    const file = createMemoryFile('data.dpk', concat([header, table]));
    // The unpacked size from the table's head lets the inflating below write into a buffer of the
    // right length. The view starts at the beginning of the underlying buffer, so the table must
    // start there too.
    const size = new DataView(table.buffer).getUint32(8, true);
    const opening: number[] = [];
    const inflating: number[] = [];
    for (let i = 0; i < ROUNDS; i++) {
        inflating.push(time(() => unzlibSync(table.subarray(TABLE_HEAD_BYTES), { out: new Uint8Array(size) })));
        // Each round opens a new archive, so no index from an earlier round is reused.
        opening.push(time(() => openArchive(file)));
    }
    const ratio = fastest(opening) / fastest(inflating);
    console.log(`Opening an archive of ${names.length} entries takes ${ratio.toFixed(2)} × inflating its directory`);
}

function timeLookups(names: readonly string[]): () => number {
    const archive = openMemoryArchive(names);
    // 7919 shares no factor with 1,000 or 100,000, so the look-ups jump about and still reach
    // every name. Among 1,000 names they begin with 0, 919 and 838, and each name comes 100 times.
    const wanted = Array.from({ length: LOOKUPS }, (_, i) => names[(i * 7919) % names.length]!);
    return () =>
        time(() => {
            for (const name of wanted) if (!archive.search(name)) throw new Error(`${name} was not found`);
        });
}

function compareLookups(names: readonly string[]): void {
    // Both sides do the same number of look-ups, so their times can be divided directly.
    const lookUpFew = timeLookups(names.slice(0, 1000));
    const lookUpMany = timeLookups(names);
    const few: number[] = [];
    const many: number[] = [];
    for (let i = 0; i < ROUNDS; i++) {
        few.push(lookUpFew());
        many.push(lookUpMany());
    }
    const ratio = fastest(many) / fastest(few);
    console.log(`A look-up among ${names.length} entries takes ${ratio.toFixed(2)} × one among 1000`);
}

/** Creates an archive of three gigabytes that take no room on the disk, with its directory at the end. */
function openSparseArchive(names: readonly string[]): void {
    const folder = mkdtempSync(join(tmpdir(), 'archive-'));
    const descriptor = openSync(join(folder, 'main.dpk'), 'w+');
    try {
        const { table } = makeArchive(names);
        // This is 3,221,225,472, more than a signed 32-bit number can hold, so opening also
        // depends on offsets being read as unsigned.
        const tablePosition = 3 * 1024 ** 3;
        const size = HEADER_BYTES + tablePosition + table.length;
        // Sets the file's length without writing the gap between header and table. The table's
        // position counts from the end of the header, hence the added 46 bytes.
        ftruncateSync(descriptor, size);
        writeSync(descriptor, writeHeader(VERSION, names.length, tablePosition), 0, HEADER_BYTES, 0);
        writeSync(descriptor, table, 0, table.length, HEADER_BYTES + tablePosition);
        let readBytes = 0;
        const file = createSyncFile('main.dpk', size, (start, end) => {
            const bytes = new Uint8Array(end - start);
            // Counts what really comes from the disk, whichever ranges the archive asks for.
            readBytes += readSync(descriptor, bytes, 0, bytes.length, start);
            return bytes;
        });
        const { index } = openArchive(file);
        // An entry counts its name, one more byte and a record of 21 bytes: 52 bytes for a name of
        // 30 characters.
        const directoryBytes = names.reduce((total, name) => total + name.length + 1 + RECORD_BYTES, 0);
        console.log(
            `Opening an archive of three gigabytes reads ${(readBytes / table.length).toFixed(2)} × its packed directory ` +
                `and keeps ${(index.byteLength / directoryBytes).toFixed(2)} × its directory in memory`,
        );
    } finally {
        // Closed before the folder is removed, because some systems refuse to delete an open file.
        closeSync(descriptor);
        rmSync(folder, { recursive: true });
    }
}

// Browsers offer FileReaderSync only in workers, so it has to be installed before the first
// archive is opened.
installFileReaderSync();
const names = makeNames(100_000);
compareOpening(names);
compareLookups(names);
openSparseArchive(names);
