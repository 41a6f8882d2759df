import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { u16, u32 } from '../layout/fields';
import { CZ, ZC } from './characterStatus';

const RAISES = [
    { statusID: 13, sent: [0xbb, 0, 13, 0, 1] },
    { statusID: 218, sent: [0xbb, 0, 218, 0, 1] },
    { statusID: 219, sent: [0x24, 0x0b, 219, 0, 1, 0] },
    { statusID: 224, sent: [0x24, 0x0b, 224, 0, 1, 0] },
    { statusID: 225, sent: [0xbb, 0, 225, 0, 1] },
];
for (const { statusID, sent } of RAISES) {
    test(`raising the status ${statusID}`, () => {
        const raise = new CZ.STATUS_CHANGE();
        Object.assign(raise, { statusID, changeAmount: 1 });
        expect(sentBytes(raise)).toEqual(sent);
    });
}

test('an amount of 64 bits', () => {
    const packet = readPacket(ZC.LONGLONGPAR_CHANGE, [u16, 1], [u32, 5], [u32, 2]);
    expect(packet).toEqual({ varID: 1, amount: 2 * 2 ** 32 + 5 });
});

test('structures read as many bytes as their packets have', () => {
    expect(findSizeFaults(ZC)).toEqual([]);
});
