/*
 * Checks that skill packets are read in full at client dates before and after the widening of item
 * ids.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i16, i32, u8, u16, u32 } from '../layout/fields';
import { ZC } from './skills';

test('the answer to a skill is read by its length, whatever the client date', () => {
    // With its id, the narrow answer has 2 + 2 + 2 + 2 + 1 + 1 = 10 bytes and the wide one 14.
    // Both must give this same object at either date.
    const answer = { SKID: 28, NUM: 3, itemId: 501, result: 0, cause: 9 };
    for (const date of [20_180_620, 20_181_121]) {
        PACKETVER.value = date;
        expect(readPacket(ZC.ACK_TOUSESKILL, [u16, 28], [i16, 3], [u16, 501], [u8, 0], [u8, 9])).toEqual(answer);
        expect(readPacket(ZC.ACK_TOUSESKILL, [u16, 28], [i32, 3], [u32, 501], [u8, 0], [u8, 9])).toEqual(answer);
    }
});

test.each([20_180_620, 20_181_121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    expect(findSizeFaults(ZC)).toEqual([]);
});
