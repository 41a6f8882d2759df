/*
 * Checks that item lists are divided into the right number of items at different client dates, and
 * that the favourite flag is sent as 0 or 1. The lists are parsed from zeros, since a wrong record
 * size already shows in the number of items.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes } from '../layout/fields';
import { CZ, ZC } from './inventory';

/**
 * A length is the part before the list plus whole records: 1 byte for invType, or 39, 41 or 43 for
 * the wearer. Under the same packet name, a record grows by 10 bytes at 20_181_121, from 24 to 34
 * and from 57 to 67.
 */
const LISTS = [
    { name: 'NORMAL_ITEMLIST', date: 20_031_223, length: 19, items: 1 },
    { name: 'SPLIT_SEND_ITEMLIST_NORMAL', date: 20_180_829, length: 1 + 2 * 24, items: 2 },
    { name: 'SPLIT_SEND_ITEMLIST_NORMAL', date: 20_181_121, length: 1 + 2 * 34, items: 2 },
    { name: 'SPLIT_SEND_ITEMLIST_EQUIP', date: 20_181_120, length: 1 + 2 * 57, items: 2 },
    { name: 'SPLIT_SEND_ITEMLIST_EQUIP', date: 20_181_121, length: 1 + 2 * 67, items: 2 },
    { name: 'EQUIPWIN_MICROSCOPE', date: 20_080_101, length: 39 + 28, items: 1 },
    { name: 'EQUIPWIN_MICROSCOPE_V5', date: 20_180_620, length: 41 + 57, items: 1 },
    { name: 'EQUIPWIN_MICROSCOPE_V6', date: 20_181_121, length: 43 + 2 * 67, items: 2 },
    { name: 'EQUIPWIN_MICROSCOPE_V7', date: 20_200_101, length: 43 + 2 * 68, items: 2 },
] as const;
for (const { name, date, length, items } of LISTS) {
    test(`${name} of ${length} bytes at ${date}`, () => {
        PACKETVER.value = date;
        const packet = readPacket<object>(ZC[name], [bytes, new Uint8Array(length)]);
        // The list is the last field of each packet. Taking it by position avoids its name, which
        // is itemInfo in one and ItemInfo in the others.
        expect(Object.values(packet).at(-1)).toHaveLength(items);
    });
}

test('a favourite item has the value 1, whatever number was sent', () => {
    const tab = new CZ.INVENTORY_TAB();
    const sent = [5, true, 0, false].map((favorite) => {
        Object.assign(tab, { item_index: 3, favorite });
        return sentBytes(tab);
    });
    // The first two bytes are the id 0x0907 and the next two the index 3, both with the low byte
    // first.
    expect(sent).toEqual([1, 1, 0, 0].map((flag) => [7, 9, 3, 0, flag]));
});

test('structures read as many bytes as their packets have', () => {
    expect(findSizeFaults(ZC)).toEqual([]);
});
