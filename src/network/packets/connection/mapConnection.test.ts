import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bin, i16, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './mapConnection';

const SERVER_MOVE = [
    [bin(16), 'harbour.gat'],
    [i16, 150],
    [i16, 200],
    [u32, 1],
    [u16, 5121],
] as const;

test('entering got a field before the sex', () => {
    const enter = new CZ.ENTER2();
    Object.assign(enter, { AID: 1, GID: 2, AuthCode: 3, clientTime: 4, Sex: 1 });
    const shared = [0x36, 4, 1, 0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 4, 0, 0, 0];
    PACKETVER.value = 20210629;
    expect(sentBytes(enter)).toEqual([...shared, 1]);
    PACKETVER.value = 20210630;
    expect(sentBytes(enter)).toEqual([...shared, 0, 0, 0, 0, 1]);
});

test('the address of the next map server', () => {
    PACKETVER.value = 20170314;
    const numeric = readPacket(ZC.NPCACK_SERVERMOVE2, ...SERVER_MOVE);
    expect(numeric).toEqual({ mapName: 'harbour.gat', xPos: 150, yPos: 200, addr: { ip: 1, port: 5121 } });
    PACKETVER.value = 20170315;
    const named = readPacket(ZC.NPCACK_SERVERMOVE2, ...SERVER_MOVE, [bin(128), '2.0.0.0:6000']);
    expect(named.addr).toEqual({ ip: 2, port: 6000 });
});

test('structures read as many bytes as their packets have', () => {
    PACKETVER.value = 20180620;
    expect(findSizeFaults(ZC)).toEqual(['NOTIFY_INITCHAR: 2 of 11 bytes unread']);
});
