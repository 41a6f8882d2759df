/*
 * Checks the packets for refining, repairing and grading items at dates on both sides of the
 * changes in their layout. Zero-filled bodies test how many entries a list finds in a given
 * length, and literal bytes test the three forms of a repair request.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes } from '../layout/fields';
import { CZ, ZC } from './itemRefining';

/**
 * `length` leaves out the packet's header. A damaged item takes 13 bytes with 16-bit ids and 23
 * with 32-bit ones, so 26 and 46 bytes both hold two. A grading material takes 17, so the 16 bytes
 * after the 30 fixed ones give no entry.
 */
const LISTS = [
    { name: 'REPAIRITEMLIST', date: 20_180_620, length: 26, items: 2 },
    { name: 'REPAIRITEMLIST', date: 20_181_121, length: 46, items: 2 },
    { name: 'REPAIRITEMLIST2', date: 20_200_916, length: 69, items: 3 },
    { name: 'REFINING_MATERIAL_LIST', date: 20_180_620, length: 3 + 14, items: 2 },
    { name: 'REFINING_MATERIAL_LIST', date: 20_181_121, length: 3 + 18, items: 2 },
    { name: 'GRADE_ENCHANT_MATERIAL_LIST', date: 20_200_916, length: 30 + 16, items: 0 },
    { name: 'GRADE_ENCHANT_MATERIAL_LIST', date: 20_200_916, length: 30 + 34, items: 2 },
] as const;
for (const { name, date, length, items } of LISTS) {
    test(`${name} of ${length} bytes at ${date}`, () => {
        PACKETVER.value = date;
        const packet = readPacket<object>(ZC[name], [bytes, new Uint8Array(length)]);
        // This relies on the list being the last property that each of these structures returns.
        expect(Object.values(packet).at(-1)).toHaveLength(items);
    });
}

test('a repair request has those fields of the item that its client date needs', () => {
    PACKETVER.addSupport(0, [[CZ.REQ_ITEMREPAIR, 0x01fd, 4]]);
    // The registered size only selects the full form. At 20181121 the same entry gives 25 bytes,
    // because the id and the four cards are wider.
    PACKETVER.addSupport(20_070_507, [[CZ.REQ_ITEMREPAIR, 0x01fd, 15]]);
    const repair = new CZ.REQ_ITEMREPAIR();
    Object.assign(repair, { index: 3, itemId: 1101, RefiningLevel: 7 });
    repair.slots = { card1: 4001, card2: 0, card3: 0, card4: 5 };
    const sent = [20_031_223, 20_180_620, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return sentBytes(repair);
    });
    expect(sent).toEqual([
        [0xfd, 1, 3, 0],
        [0xfd, 1, 3, 0, 0x4d, 4, 7, 0xa1, 0x0f, 0, 0, 0, 0, 5, 0],
        [0xfd, 1, 3, 0, 0x4d, 4, 0, 0, 7, 0xa1, 0x0f, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 5, 0, 0, 0],
    ]);
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_180_620, 20_181_121, 20_191_224].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    // At the first date, the structure reads 39 bytes, packet id included, and then a grade, as
    // bytes remain. That makes 40 of the 44.
    expect(faults).toEqual([['CHANGE_ITEM_OPTION: 4 of 44 bytes unread'], [], []]);
});
