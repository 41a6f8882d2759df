/*
 * Checks how character lists are split into records, and the bytes of some character server
 * packets. Most record tests force a size through ConfigStore or choose one through PACKETVER,
 * then parse a buffer of zeros, since only lengths and field names matter there. The error box and
 * the console are replaced by silent spies, whose calls are counted. The packet tests build bodies
 * from typed values or look at the bytes of a request.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { ConfigStore } from '../../../core/state/ConfigStore';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { errorBox } from '../../errorBox';
import { i32 } from '../layout/fields';
import { PacketReader } from '../layout/PacketReader';
import { defaultCharBlockSize, parseCharInfo } from './characterRecords';
import { CH, HC } from './characterServer';

/**
 * Repeats the list of characterRecords, which isn't exported. A new size has to be added here too,
 * or it goes untested.
 */
const RECORD_SIZES = [106, 108, 112, 116, 124, 128, 132, 136, 140, 144, 145, 147, 155, 175];

const showErrorBox = vi.spyOn(errorBox, 'show').mockImplementation(() => {});
const logError = vi.spyOn(console, 'error').mockImplementation(() => {});

afterEach(() => {
    // A size left over from one test would take precedence over the client date in the next.
    ConfigStore.set('charBlockSize', undefined);
    // Clears the recorded calls but keeps the silent implementations, so each test counts from
    // zero.
    vi.clearAllMocks();
});

test('character records of every size are read completely', () => {
    const unread = RECORD_SIZES.map((size) => {
        ConfigStore.set('charBlockSize', size);
        // Two records show that the second one starts where the first one ended.
        const reader = new PacketReader(new ArrayBuffer(size * 2));
        expect(parseCharInfo(reader)).toHaveLength(2);
        return reader.remaining;
    });
    // Comparing whole arrays shows by position which size left bytes unread, or how far it read.
    expect(unread).toEqual(RECORD_SIZES.map(() => 0));
});

test('the size of a record decides which fields it has', () => {
    const read = (size: number) => {
        ConfigStore.set('charBlockSize', size);
        return parseCharInfo(new PacketReader(new ArrayBuffer(size)))[0];
    };
    // Keys keep the order in which they were added, so the last key is the last field read.
    expect(Object.keys(read(106)).at(-1)).toBe('CharNum');
    // The 4 extra bytes of size 116 are skipped without a key, so haircolor stays the last one.
    expect(Object.keys(read(116)).at(-1)).toBe('haircolor');
    expect(Object.keys(read(145)).at(-1)).toBe('sex');
    expect(read(145)).not.toHaveProperty('body');
    expect(read(147)).toHaveProperty('body');
});

test('the size by client date', () => {
    const dates = [
        0, 20_061_023, 20_081_217, 20_081_218, 20_100_720, 20_100_728, 20_100_802, 20_100_803, 20_170_830, 20_250_101,
    ];
    // The dates lie on and just before some borders: 20_081_217 still has 108, one day later it is
    // 112. The size 128 holds only until 20_100_728.
    expect(dates.map(defaultCharBlockSize)).toEqual([106, 108, 108, 112, 128, 112, 112, 132, 155, 175]);
});

/**
 * The client date used below gives 155, so 310 bytes are two records. 294 bytes need detection,
 * which logs once and finds 147. 4480 bytes fit several sizes, which also opens the box.
 */
const LISTS = [
    { bytes: 0, records: 0, errors: 0, boxes: 0 },
    { bytes: 310, records: 2, errors: 0, boxes: 0 },
    { bytes: 294, records: 2, errors: 1, boxes: 0 },
    { bytes: 4480, records: 0, errors: 1, boxes: 1 },
];
for (const { bytes, records, errors, boxes } of LISTS) {
    test(`a character list of ${bytes} bytes`, () => {
        PACKETVER.value = 20_180_620;
        expect(parseCharInfo(new PacketReader(new ArrayBuffer(bytes)))).toHaveLength(records);
        expect(logError).toHaveBeenCalledTimes(errors);
        expect(showErrorBox).toHaveBeenCalledTimes(boxes);
    });
}

test('the number of slots is read only if the packet has the bytes for it', () => {
    expect(readPacket(HC.CHARLIST_NOTIFY, [i32, 1])).toEqual({ TotalCnt: 1 });
    expect(readPacket(HC.CHARLIST_NOTIFY, [i32, 1], [i32, 9])).toEqual({ TotalCnt: 1, charSlots: 9 });
});

test('requests with gaps and fixed lengths', () => {
    // The id 0x07e7 is sent low byte first, followed by the length, which nobody has set on the
    // request.
    expect(sentBytes(new CH.CHECKBOT()).slice(0, 4)).toEqual([0xe7, 0x07, 32, 0]);
    expect(sentBytes(new CH.CHECKBOT())).toHaveLength(32);
    const selected = new CH.SELECT_CHAR_GOINGTOBEUSED();
    selected.ardwSelectedGID = [7];
    expect(sentBytes(selected)).toHaveLength(46);
    // The id, dwAID and the count fill bytes 0 to 9, so the first GID starts at byte 10. The zero
    // after its 4 bytes belongs to the unused rest, which is still sent.
    expect(sentBytes(selected).slice(10, 15)).toEqual([7, 0, 0, 0, 0]);
});

test('structures read as many bytes as their packets have', () => {
    // Some sizes and fields depend on the client date, so it is set before they are compared.
    PACKETVER.value = 20_180_620;
    // CHECKBOT_RESULT is declared with 5 bytes, but the id and Result take 3. The exact list makes
    // any further mismatch fail.
    expect(findSizeFaults(HC)).toEqual(['CHECKBOT_RESULT: 2 of 5 bytes unread']);
});
