/*
 * Checks how the address of the next map server is read before and after the date at which it
 * comes as text, and whether the replies read all their bytes.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bin, i16, u16, u32 } from '../layout/fields';
import { ZC } from './mapConnection';

/**
 * These parts have 26 bytes, or 28 with the id, and end with the numeric address.
 */
const SERVER_MOVE = [
    [bin(16), 'harbour.gat'],
    [i16, 150],
    [i16, 200],
    [u32, 1],
    [u16, 5121],
] as const;

test('the address of the next map server', () => {
    PACKETVER.value = 20_170_314;
    const numeric = readPacket(ZC.NPCACK_SERVERMOVE2, ...SERVER_MOVE);
    expect(numeric).toEqual({ mapName: 'harbour.gat', xPos: 150, yPos: 200, addr: { ip: 1, port: 5121 } });
    PACKETVER.value = 20_170_315;
    const named = readPacket(ZC.NPCACK_SERVERMOVE2, ...SERVER_MOVE, [bin(128), '2.0.0.0:6000']);
    expect(named.addr).toEqual({ ip: 2, port: 6000 });
});

test('structures read as many bytes as their packets have', () => {
    PACKETVER.value = 20_180_620;
    // The id and readCharacter cover 9 of the 11 declared bytes.
    expect(findSizeFaults(ZC)).toEqual(['NOTIFY_INITCHAR: 2 of 11 bytes unread']);
});
