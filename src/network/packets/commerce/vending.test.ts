/*
 * Feeds hand-made bytes to the shop replies and compares sent bytes of the store search. The
 * client date in PACKETVER is shared state that decides the width of records, so tests that depend
 * on it set it first.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, i32, u32 } from '../layout/fields';
import { CZ, ZC } from './vending';

/**
 * Here head counts the bytes between the packet's header and its list, and size those of one
 * record.
 */
const LISTS = [
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC2', date: 20_150_225, head: 8, size: 22 },
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC2', date: 20_150_226, head: 8, size: 47 },
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC2', date: 20_160_921, head: 8, size: 53 },
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC2', date: 20_181_121, head: 8, size: 63 },
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC2', date: 20_200_723, head: 8, size: 64 },
    { name: 'PC_PURCHASE_ITEMLIST_FROMMC3', date: 20_150_225, head: 8, size: 64 },
    { name: 'PC_PURCHASE_MYITEMLIST', date: 20_181_121, head: 4, size: 47 },
    { name: 'PC_PURCHASE_MYITEMLIST2', date: 20_181_121, head: 4, size: 58 },
    { name: 'SEARCH_STORE_INFO_ACK', date: 20_181_121, head: 3, size: 106 },
] as const;
test('the items of shops by client date', () => {
    const counts = LISTS.map(({ name, date, head, size }) => {
        PACKETVER.value = date;
        // One byte is missing from the third record, so it must be dropped: with head 8 and size
        // 22 there are 73 bytes, enough for two items.
        const packet = readPacket<object>(ZC[name], [bytes, new Uint8Array(head + 3 * size - 1)]);
        // The item list is the last property that each of these readers returns.
        return Object.values(packet).at(-1).length;
    });
    expect(counts).toEqual(LISTS.map(() => 2));
});

test("the wanted items in the player's own buying store are numbered", () => {
    PACKETVER.value = 20_180_620;
    // Before 20181121 a wanted item takes 9 bytes, so 27 bytes hold three.
    const wanted = readPacket(ZC.MYITEMLIST_BUYING_STORE, [u32, 7], [i32, 900], [bytes, new Uint8Array(27)]);
    expect(wanted.itemList.map(({ index }) => index)).toEqual([0, 1, 2]);
});

test('a store search contains the numbers of items and cards before their lists', () => {
    PACKETVER.addSupport(20_180_307, [[CZ.SEARCH_STORE_INFO, 0x0835, -1]]);
    const search = new CZ.SEARCH_STORE_INFO();
    Object.assign(search, { StoreType: 1, maxPrice: 9, minPrice: 8, ItemIDList: [501, 502], CardIDList: [4001] });
    // Both prices have four bytes with the lowest first, the maximum before the minimum.
    const prices = [9, 0, 0, 0, 8, 0, 0, 0];
    // The length is 21: 4 for id and length, 1 for the type, 8 for prices, 2 for counts and 6 for
    // three ids.
    expect(sentBytes(search)).toEqual([0x35, 8, 21, 0, 1, ...prices, 2, 1, 0xf5, 1, 0xf6, 1, 0xa1, 0x0f]);
});

test('a store assistant stands still and faces the player', () => {
    // These 12 bytes are GID 7, job 1, an unknown zero, x 150 and y 200. With the 47 zeros and the
    // packet id they make the longer form of 61 bytes.
    const place = Uint8Array.of(7, 0, 0, 0, 1, 0, 0, 0, 150, 0, 200, 0);
    const assistant = readPacket(ZC.STORE_ASSISTANT_ENTRY, [bytes, place], [bytes, new Uint8Array(47)]);
    expect(assistant).toMatchObject({ GID: 7, job: 1, PosDir: [150, 200, 4], speed: 0 });
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual([[], []]);
});
