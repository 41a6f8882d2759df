/*
 * Checks how GR2 files are read, up to the point where a pointer can be followed. Tests of whole
 * files build a small one in memory, overwrite single words by byte position, and pass it through
 * readGR2Header and loadGR2Sections. The outcome is either a certain error message or the place
 * that the file's one pointer leads to.
 */
import { expect, test } from 'vitest';
import { fromHex, Gr2Fixture, SECTION_RECORD } from '../../../../tools/testing/gr2Fixture';
import { followPointer, loadGR2Sections } from './loadGR2Sections';
import { decodePointer, encodePointer, readPointer, viewOf, writePointer } from './pointers';
import { checkGR2Magic, readGR2Header } from './readGR2Header';

const load = (bytes: Uint8Array) => loadGR2Sections(readGR2Header(bytes));

/** A file with one section of eight bytes and one pointer, in which some words are replaced. */
function smallFile(changes: Record<number, number> = {}): Uint8Array {
    const fixture = new Gr2Fixture();
    fixture.words({ to: 4 }, 9);
    const file = fixture.toFile();
    for (const [at, word] of Object.entries(changes)) viewOf(file).setUint32(Number(at), word, true);
    return file;
}

test('a pointer is stored as one number, which is read only if it lies in an existing section', () => {
    expect(encodePointer(2, 0x40)).toBe(0x10200040);
    expect([0x10200040, 0x0fffffff, 0x10300000].map((value) => decodePointer(value, 3))).toEqual([
        { section: 2, offset: 0x40 },
        null,
        null,
    ]);
    // The slot starts out full of nines, which shows that an 8-byte write also clears the high
    // word.
    const slot = new Uint8Array(8).fill(9);
    writePointer(slot, 0, 0x10200040, 8, true);
    expect([slot, readPointer(slot, 0, 8, true)]).toEqual([fromHex('10200040 00000000'), 0x10200040]);
});

test('the signature shows the byte order, except in a file shorter than 32 bytes', () => {
    const file = fromHex(`CAB067B8 0FB16DF8 7E8C7284 1E00195E${'00'.repeat(16)}`);
    expect(checkGR2Magic(file)).toEqual({ ok: true, byteReversed: true, pointerSize: 32 });
    expect(() => readGR2Header(file.subarray(0, 31))).toThrow('not a GR2 file');
    // Exactly 32 bytes are enough for the signature; the next read, the version at 0x20, then
    // fails.
    expect(() => readGR2Header(file)).toThrow('gr2 read out of range at 0x20 (cap 0x20)');
});

test('the last fields of the header exist from version 7 on', () => {
    expect(readGR2Header(smallFile({ 88: 5 })).header).toMatchObject({ string_db_crc: 5, reserved: [0, 0, 0] });
    expect(readGR2Header(smallFile({ 32: 6, 88: 5 })).header).toMatchObject({ string_db_crc: 0, reserved: [] });
});

const S = SECTION_RECORD;
// The intact file has 0xa8 = 168 bytes, and its fixup table starts at 0x9c = 156. Two entries of
// 12 bytes would end at 180, so that table is refused.
test.each<[Record<number, number>, string]>([
    [{ 48: 0xffffffff }, 'gr2 read out of range at 0xa8 (cap 0xa8)'],
    [{ [S]: 2 }, 'unsupported compression 2'],
    [{ [S + 8]: 999, [S + 12]: 0 }, 'section 0 points outside file'],
    [{ [S + 12]: 9 }, 'section 0 short: 8 < 9'],
    [{ [S + 32]: 2 }, 'section 0 pointer fixup table at 0x9c (2 entries) escapes file (size 0xa8)'],
    [{ [S + 36]: 160, [S + 40]: 1 }, 'section 0 mixed-marshalling table at 0xa0 (1 entries) escapes file'],
])('a damaged file is refused: %j', (changes, message) => {
    expect(() => load(smallFile(changes))).toThrow(message);
});

// The fixup entry holds the slot's offset at 156, the target section at 160 and the target offset
// at 164. Section 0x1000 times 1 MiB is 2 ** 32, so the encoded pointer wraps round to section 0,
// offset 4; the result is null only because the loader records such targets separately.
test.each<[string, Record<number, number>, number | undefined]>([
    ['a fixup is applied', {}, 4],
    ['a slot past the section is skipped', { 156: 5 }, undefined],
    ['a table at offset 0 is not read', { [S + 28]: 0, [S + 32]: 5 }, undefined],
    ['an empty section may have any kind', { [S]: 4, [S + 12]: 0 }, undefined],
    ['an offset of 1 MiB stays in its section', { 164: 0x100004 }, 0x100004],
    ['a section number does not wrap', { 160: 0x1000 }, undefined],
])('%s', (_, changes, offset) => {
    const target = followPointer(load(smallFile(changes)), { section: 0, offset: 0 });
    expect(target).toEqual(offset === undefined ? null : { section: 0, offset });
});

test('sections that use the same bytes have a common size limit', () => {
    const file = readGR2Header(smallFile());
    const repeat = (changes: object) => ({ ...file, sections: Array(20).fill({ ...file.sections[0], ...changes }) });
    // Twenty times 16 MiB is 320 MiB, over the common cap of 256 MiB, though each section alone is
    // under it.
    expect(() => loadGR2Sections(repeat({ expanded_size: 2 ** 24 }))).toThrow(/exceeds cap \(268435456 B\)/);
    // All copies name the same 12-byte table: 14 of them add up to exactly 168 bytes, and the
    // fifteenth is refused.
    expect(() => loadGR2Sections(repeat({}))).toThrow('together larger than the file');
});
