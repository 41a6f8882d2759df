/*
 * Checks the bytes of purchases and the reading of shop lists at client dates around the changes
 * of their layouts. The tests set the shared `PACKETVER.value` themselves where the layout depends
 * on it, because it keeps its value from one test to the next.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './cashShop';

test('a purchase with cash points by client date', () => {
    // The purchase has a fixed size of 10 bytes at first and a variable one, -1, from the second
    // date on.
    PACKETVER.addSupport(20_070_227, [[CZ.PC_BUY_CASH_POINT_ITEM, 0x0288, 10]]);
    PACKETVER.addSupport(20_100_803, [[CZ.PC_BUY_CASH_POINT_ITEM, 0x0288, -1]]);
    const purchase = new CZ.PC_BUY_CASH_POINT_ITEM();
    purchase.list = [{ ITID: 501, count: 3, price: 9 }];
    const sent = [20_070_710, 20_070_711, 20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return sentBytes(purchase);
    });
    // The first two are filled with zeros up to 10 bytes, and the price 9 appears from 20070711.
    // The later two contain their length, the points and the number of items; the id 501 (0xf5, 1)
    // grows from two bytes to four, and the length from 14 to 16.
    expect(sent).toEqual([
        [0x88, 2, 0xf5, 1, 3, 0, 0, 0, 0, 0],
        [0x88, 2, 0xf5, 1, 3, 0, 9, 0, 0, 0],
        [0x88, 2, 14, 0, 0, 0, 0, 0, 1, 0, 3, 0, 0xf5, 1],
        [0x88, 2, 16, 0, 0, 0, 0, 0, 1, 0, 3, 0, 0xf5, 1, 0, 0],
    ]);
});

test('a purchase in the cash shop contains the number of items', () => {
    const cart = new CZ.SE_PC_BUY_CASHITEM_LIST();
    Object.assign(cart, { kafraPoints: 5, item_list: [{ itemId: 501, amount: 2, tab: 3 }] });
    expect(sentBytes(cart)).toEqual([0x48, 8, 20, 0, 1, 0, 5, 0, 0, 0, 0xf5, 1, 0, 0, 2, 0, 0, 0, 3, 0]);
});

test('the point shop lists items with or without their looks', () => {
    PACKETVER.value = 20_181_121;
    // At this date an item takes 13 bytes without its look and 20 with it, so 39 bytes are three
    // plain items and 40 are two with looks.
    const lists = [0, 39, 40].map(
        (length) => readPacket(ZC.PC_CASH_POINT_ITEMLIST, [u32, 1], [u32, 2], [bytes, new Uint8Array(length)]).itemList,
    );
    expect(lists.map(({ length }) => length)).toEqual([0, 3, 2]);
    expect(lists[2][0]).toHaveProperty('viewSprite', 0);
});

test('ids of scheduled items became wider before all others', () => {
    const counts = [20_180_703, 20_180_704].map((date) => {
        PACKETVER.value = date;
        // The count of 9 has no influence on the list. The 24 bytes hold four items of 2 + 4
        // bytes, or three of 4 + 4.
        return readPacket(ZC.ACK_SCHEDULER_CASHITEM, [u16, 9], [u16, 0], [bytes, new Uint8Array(24)]).items.length;
    });
    expect(counts).toEqual([4, 3]);
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual([[], []]);
});
