/*
 * Checks `BinaryReader` against small byte arrays with results worked out by hand. Reads within a
 * test share one cursor, so their order matters: a read starts where the last successful one
 * stopped, unless `seek` moves it.
 */
import { expect, test, vi } from 'vitest';
import { BinaryReader, SEEK_CUR, SEEK_END } from './BinaryReader';
import { Struct } from './Struct';

const read = (...bytes: number[]) => new BinaryReader(Uint8Array.from(bytes));

test('reads numbers in their widths and signs, low byte first', () => {
    // The widths add up to 1 + 1 + 2 + 2 + 4 + 4 = 14 bytes.
    const r = read(0xff, 0xff, 0xfe, 0xff, 0xfe, 0xff, 0xfd, 0xff, 0xff, 0xff, 0xfd, 0xff, 0xff, 0xff);
    expect([r.readChar(), r.readUChar(), r.readShort(), r.readUShort(), r.readInt(), r.readUInt()]).toEqual([
        -1, 255, -2, 65534, -3, 4294967293,
    ]);
    expect(r.tell()).toBe(14);
    r.seek(12);
    expect(() => r.readInt()).toThrow(new RangeError('BinaryReader - 4 bytes expected at offset 12, found 2'));
});

test('64-bit values are returned as numbers, and a rounded one is logged', () => {
    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    expect(read(1, 0, 0, 0, 2, 0, 0, 0).readUInt64()).toBe(2 ** 33 + 1);
    // Only the high half is read as signed: -1 * 2^32 + 4294967295 = -1.
    expect(read(...new Array(8).fill(0xff)).readInt64()).toBe(-1);
    expect(warn).not.toHaveBeenCalled();
    // The exact value, 2^64 - 1, does not fit a number and rounds up to 2^64.
    expect(read(...new Array(8).fill(0xff)).readUInt64()).toBe(2 ** 64);
    expect(warn).toHaveBeenCalledWith(expect.stringContaining('exceeds MAX_SAFE_INTEGER'));
    warn.mockRestore();
});

test('a text ends at the first zero byte, but the cursor moves past its whole field', () => {
    // 0xc0 followed by `A` is no valid UTF-8, so the third field falls back to windows-1252.
    const r = new BinaryReader('abc\0xy\xc3\xa9\xc0A\xc3\xa9');
    expect([r.readString(6), r.readString(2), r.readString(2), r.readBinaryString(2)]).toEqual([
        'abc',
        'é',
        'ÀA',
        'Ã©',
    ]);
    r.seek(-2, SEEK_END);
    // The bounds are checked before the cursor moves, so a failed read leaves it at 10.
    expect(() => r.readString(3)).toThrow(RangeError);
    expect(r.tell()).toBe(10);
});

test("a text may not go beyond the reader's part of a larger buffer", () => {
    const r = read();
    // The view covers just 66 and 67. Their neighbours 65 and 68 exist in the buffer, so the
    // reader's own bounds must refuse them.
    r.reset(Uint8Array.of(0, 65, 66, 67, 68).subarray(1), 1, 3);
    expect(r.readString(2)).toBe('BC');
    r.seek(-1, SEEK_CUR);
    expect(() => r.readBinaryString(2)).toThrow(RangeError);
    r.seek(-1);
    expect(() => r.readString(1)).toThrow(RangeError);
});

test('unpacks cell positions and moves', () => {
    // 0x1234 >> 6 is 72. The remaining bits, 0x34, shifted by 4 and joined with the 5 of 0x56 give
    // 837.
    expect(read(0x12, 0x34, 0x56).readPos()).toEqual([72, 837, 6]);
    expect(read(0xff, 0xff, 0xff, 0xff, 0xff, 0xff).readPos2()).toEqual([1023, 1023, 1023, 1023, 15, 15]);
    // 10 bits each: 1, 2, 3, 4, then 5 and 6 in 4 bits
    expect(read(0x00, 0x40, 0x20, 0x0c, 0x04, 0x56).readPos2()).toEqual([1, 2, 3, 4, 5, 6]);
});

test('reads declared records', () => {
    const layout = new Struct('unsigned short index;', 'char name[3]', 'float ratio');
    expect(layout.size).toBe(9);
    // `char` without `unsigned` is signed, so 0xff becomes -1.
    const record = read(0xff, 0xff, 65, 0xff, 0, 0, 0, 0, 0x3f).readStruct(layout);
    expect(record).toEqual({ index: 65535, name: [65, -1, 0], ratio: 0.5 });
    expect(() => new Struct('byte index')).toThrow("Struct() - Undefined type 'byte'.");
});
