/*
 * Checks how the client date in the shared `PACKETVER.value` changes the packets for making and
 * combining items. Each test sets the date before it reads or sends, because widths and layouts
 * are chosen at that moment: the same request objects are sent twice here and give different
 * bytes. `findSizeFaults` covers the replies.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './itemMaking';

test('the cooking list changes with the client date', () => {
    PACKETVER.value = 20_180_620;
    expect(readPacket(ZC.MAKINGITEM_LIST, [u16, 1], [u16, 501], [u16, 502])).toEqual({ idList: [1, 501, 502] });
    PACKETVER.value = 20_211_103;
    expect(readPacket(ZC.MAKINGITEM_LIST, [i16, 1], [u32, 501])).toEqual({ makeItem: 1, items: [{ itemId: 501 }] });
});

test('the width of item ids in requests depends on the client date', () => {
    const making = new CZ.REQMAKINGITEM();
    // Only one of three materials is given, so the expected bytes also show that the other two are
    // sent as zeros.
    making.itemList = { ITID: 0x0203, material_ID: [4] };
    const combining = new CZ.REQ_RANDOM_COMBINE_ITEM();
    Object.assign(combining, { itemId: 5, items: [{ index: 6, count: 7 }] });

    PACKETVER.value = 20_180_620;
    expect(sentBytes(making)).toEqual([0x8e, 0x01, 3, 2, 4, 0, 0, 0, 0, 0]);
    expect(sentBytes(combining)).toEqual([0x4f, 0x0a, 10, 0, 5, 0, 6, 0, 7, 0]);
    PACKETVER.value = 20_181_121;
    expect(sentBytes(making)).toEqual([0x8e, 0x01, 3, 2, 0, 0, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]);
    // The length field counts the whole packet: 2 + 2 + 4 + 4 = 12 bytes.
    expect(sentBytes(combining)).toEqual([0x4f, 0x0a, 12, 0, 5, 0, 0, 0, 6, 0, 7, 0]);
});

test.each([20_180_620, 20_181_121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    expect(findSizeFaults(ZC)).toEqual([]);
});
