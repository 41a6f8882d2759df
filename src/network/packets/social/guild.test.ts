/*
 * Feeds hand-made bytes to the guild readers and compares the bytes of a request, above all where
 * the client date, an absent field or a reused buffer could change the result.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i32, skip, str, u8, u32 } from '../layout/fields';
import { PacketReader } from '../layout/PacketReader';
import { CZ, ZC } from './guild';

test('the list of expelled members has their accounts only before a client date', () => {
    const expelled = [
        [str(24), 'Mia'],
        [str(24), 'mia01'],
        [str(40), 'idle'],
    ] as const;
    // This is the last day of the form with accounts: a record has 24 + 24 + 40 = 88 bytes, and 64
    // from the next day on.
    PACKETVER.value = 20_100_802;
    expect(readPacket(ZC.BAN_LIST, ...expelled).banList).toEqual([
        { charname: 'Mia', account: 'mia01', reason: 'idle' },
    ]);
    PACKETVER.value = 20_100_803;
    expect(readPacket(ZC.BAN_LIST, expelled[0], expelled[2]).banList).toEqual([{ charname: 'Mia', reason: 'idle' }]);
});

test('a membership without the name of the guild master does not change it', () => {
    const membership = [
        [u32, 7],
        [i32, 1],
        [i32, 0],
        [u8, 1],
        [i32, 0],
        [str(24), 'Dockers'],
    ] as const;
    // The membership has 41 bytes and 3 more make 44, one short of the 45 that the reader asks
    // for.
    expect(readPacket(ZC.UPDATE_GDID2, ...membership, [skip(3), undefined])).toEqual({});
    expect(readPacket(ZC.UPDATE_GDID2, ...membership, [u32, 9])).toMatchObject({ GName: 'Dockers', masterGID: 9 });
});

test('an emblem can be kept after its packet', () => {
    const packet = Uint8Array.of(0x52, 0x01, 14, 0, 7, 0, 0, 0, 1, 0, 0, 0, 0x78, 0x01);
    const reader = new PacketReader(packet);
    reader.open(packet, 0, packet.length, 4);
    const { img } = reader.read(ZC.GUILD_EMBLEM_IMG);
    // Overwrites the buffer as a later packet might. An image that was only a view of it would
    // turn to zeros here.
    packet.fill(0);
    expect([...img]).toEqual([0x78, 0x01]);
});

test('the size of a list of members follows from its records', () => {
    const change = new CZ.REQ_CHANGE_MEMBERPOS();
    expect(sentBytes(change)).toEqual([0x55, 0x01, 4, 0]);
    change.memberInfo = [{ AID: 1, GID: 2, positionID: 3 }];
    // Four bytes of header and one record of 12 make 16. Without records, the header alone is
    // sent.
    expect(sentBytes(change)).toEqual([0x55, 0x01, 16, 0, 1, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0]);
});

test('structures read as many bytes as their packets have', () => {
    // From this date on, CHANGE_GUILD2 has 14 bytes instead of 10.
    PACKETVER.value = 20_190_619;
    expect(findSizeFaults(ZC)).toEqual([]);
});
