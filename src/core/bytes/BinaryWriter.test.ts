/*
 * Compares the complete buffer after a few writes, so bytes that should stay zero or unchanged are
 * checked as well. Most layouts sit in a table that one test runs through; growth, writes at an
 * offset and failures have tests of their own.
 */
import { expect, test } from 'vitest';
import { BinaryWriter } from './BinaryWriter';

/**
 * The buffer is fetched from the writer only after writing, because growing replaces it.
 */
const bytesOf = (writer: BinaryWriter) => [...new Uint8Array(writer.buffer)];
const write = (size: number, fill: (writer: BinaryWriter) => void) => {
    const writer = new BinaryWriter(size);
    fill(writer);
    return bytesOf(writer);
};

/**
 * Numbers keep just their low bytes: 65537 is 0x10001 and leaves 1, 0. The cut `ééé` needs six
 * bytes but has three, so one `é` fits and the spare byte is zero.
 */
const cases: [name: string, size: number, fill: (writer: BinaryWriter) => void, bytes: number[]][] = [
    [
        'numbers modulo their width',
        7,
        (w) =>
            w
                .writeUChar(-1)
                .writeUShort(65537)
                .writeULong(2 ** 32 + 258),
        [255, 1, 0, 2, 1, 0, 0],
    ],
    ['a short text, filled', 5, (w) => w.writeString('abc', 5), [97, 98, 99, 0, 0]],
    ['a long text, cut', 4, (w) => w.writeString('abcdef', 4), [97, 98, 99, 100]],
    ['whole characters of a text that is cut', 4, (w) => w.writeString('ééé', 3).writeChar(1), [0xc3, 0xa9, 0, 1]],
    ['a byte text, filled', 4, (w) => w.writeBinaryString('ab', 4), [97, 98, 0, 0]],
    ['a negative 64-bit number', 8, (w) => w.writeUInt64(-1), new Array(8).fill(255)],
    ['a big integer', 8, (w) => w.writeUInt64(0x0200000001n), [1, 0, 0, 0, 2, 0, 0, 0]],
    [
        'halves',
        16,
        (w) => w.writeUInt64({ low: 1, high: 2 }).writeUInt64(undefined),
        [1, 0, 0, 0, 2, ...new Array(11).fill(0)],
    ],
    ['a cell position', 4, (w) => w.skip(1).writePos([72, 837]), [0, 0x12, 0x34, 0x50]],
];
test.each(cases)('writes %s', (_name, size, fill, bytes) => expect(write(size, fill)).toEqual(bytes));

test("the buffer and the length field grow with a packet's text", () => {
    // The text has 4 characters but 1 + 2 + 2 + 3 = 8 bytes, so the 10 bytes grow by 4 and the 10
    // in the length field is overwritten.
    const writer = new BinaryWriter(10).writeShort(0x8c).writeShort(10).skip(2).writeString('aéé한');
    expect(writer.buffer.byteLength).toBe(14);
    expect(writer.view.getUint16(2, true)).toBe(14);
    expect(writer.offset).toBe(14);
});

test('writing at an offset leaves the bytes around it unchanged', () => {
    // The nines make untouched bytes visible: `setBinaryString` leaves the one at offset 8,
    // whereas `setString` fills its field with a zero.
    const { view, buffer } = new BinaryWriter(12).writeBuffer(new Uint8Array(12).fill(9));
    view.setPos(0, [72, 837], true);
    view.setPos(3, [72, 837]);
    view.setBinaryString(6, 'ab', 4);
    view.setString(9, 'é', 3);
    expect([...new Uint8Array(buffer)]).toEqual([0x12, 0x34, 0x50, 0x50, 0x34, 0x12, 97, 98, 9, 0xc3, 0xa9, 0]);
});

test('a write past the end fails', () => {
    expect(() => new BinaryWriter(3).writeInt(1)).toThrow(RangeError);
    expect(() => new BinaryWriter(3).writeString('ab', 4)).toThrow(RangeError);
    expect(() => new BinaryWriter(3).writeBuffer([1, 2, 3, 4])).toThrow(RangeError);
});
