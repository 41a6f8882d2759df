/*
 * Tests packets for items that lie on the ground or are put on. One case shows that equal bytes
 * mean different things in two replies, and the last one checks the sizes at several client dates.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, u8, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './groundItems';

const WORN = [
    [u16, 3],
    [u16, 2],
] as const;

test('reads whether an item was put on', () => {
    expect(readPacket(ZC.REQ_WEAR_EQUIP_ACK, ...WORN, [u8, 1])).toEqual({ index: 3, wearLocation: 2, result: 1 });
    expect(readPacket(ZC.REQ_WEAR_EQUIP_ACK, ...WORN, [u16, 9], [u8, 1])).toMatchObject({ viewid: 9, result: 1 });
    // The newer answer turns 0 into true and other bytes into false, while the older one above
    // passes on the number 1.
    const results = [0, 1, 255].map((byte) => readPacket(ZC.REQ_WEAR_EQUIP_ACK2, ...WORN, [u16, 9], [u8, byte]).result);
    expect(results).toEqual([true, false, false]);
});

test('the position inside the cell comes before the count for falling items, and after it for lying ones', () => {
    PACKETVER.value = 20_180_620;
    // At this date an item id has 2 bytes. The rows end in 3, 0, 9, 0: a falling item takes 3 and
    // 0 as its position and 9, 0 as the count, while a lying one takes 3, 0 as the count.
    const item = [
        [u32, 7],
        [u16, 501],
        [u8, 1],
        [i16, 150],
        [i16, 200],
        [u8, 3],
        [u8, 0],
        [u8, 9],
        [u8, 0],
    ] as const;
    expect(readPacket(ZC.ITEM_FALL_ENTRY, ...item)).toMatchObject({ subX: 3, subY: 0, count: 9 });
    expect(readPacket(ZC.ITEM_ENTRY, ...item)).toMatchObject({ count: 3, subX: 9, subY: 0 });
});

test('the field for the places where an item is worn became wider', () => {
    PACKETVER.addSupport(0, [[CZ.REQ_WEAR_EQUIP, 0x00a9, 6]]);
    const wear = new CZ.REQ_WEAR_EQUIP();
    Object.assign(wear, { index: 3, wearLocation: 2 });
    // The same object is sent at both dates, so the width must be chosen while writing.
    const sent = [20_120_924, 20_120_925].map((date) => {
        PACKETVER.value = date;
        return sentBytes(wear);
    });
    expect(sent).toEqual([
        [0xa9, 0, 3, 0, 2, 0],
        [0xa9, 0, 3, 0, 2, 0, 0, 0],
    ]);
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_031_223, 20_160_921, 20_170_502, 20_180_620, 20_181_121, 20_191_016, 20_191_224].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual(faults.map(() => []));
});
