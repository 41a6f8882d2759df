/*
 * Checks NPC packets in both directions: requests are turned into bytes and compared, and replies
 * are read from fields written one after another. The last test changes the shared
 * `PACKETVER.value` and does not put it back, so a test added after it would run with the date of
 * 20180620.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, i16, str, u8, u32 } from '../layout/fields';
import { CZ, ZC } from './npcInteraction';

test('an answer that the player types ends with a zero byte, which its length counts', () => {
    const answer = new CZ.INPUT_EDITDLGSTR();
    const sent = ['', 'aéé'].map((msg) => sentBytes(Object.assign(answer, { NAID: 7, msg })));
    // The id 0x01d5 is sent low byte first, then the length in two bytes and NAID in four. The
    // empty text gives 2 + 2 + 4 + 1 = 9. Each "é" takes two bytes in UTF-8, so "aéé" has five and
    // the length is 8 + 5 + 1 = 14.
    expect(sent).toEqual([
        [0xd5, 1, 9, 0, 7, 0, 0, 0, 0],
        [0xd5, 1, 14, 0, 7, 0, 0, 0, 0x61, 0xc3, 0xa9, 0xc3, 0xa9, 0],
    ]);
});

test('a dialog text ends at its first zero byte', () => {
    expect(readPacket(ZC.SAY_DIALOG, [u32, 7], [str(9), 'Hi\0there'])).toEqual({ NAID: 7, msg: 'Hi' });
    expect(readPacket(ZC.SAY_DIALOG, [u32, 7])).toEqual({ NAID: 7, msg: '' });
});

test('the oldest NPC entry has no object type', () => {
    // The fields take 4 + 2 + 12 + 2 + 19 = 39 bytes, which makes 41 with the id. One more byte in
    // front makes 42, and the reader then takes it as the object type.
    const looks = [
        [u32, 7],
        [i16, 200],
        [bytes, new Uint8Array(12)],
        [i16, 46],
        [bytes, new Uint8Array(19)],
    ] as const;
    const expected = { GID: 7, speed: 200, job: 46 };
    expect(readPacket(ZC.NOTIFY_STANDENTRY_NPC, ...looks)).toMatchObject(expected);
    // `toMatchObject` accepts extra properties, so the absence of the type needs a check of its
    // own.
    expect(readPacket(ZC.NOTIFY_STANDENTRY_NPC, ...looks)).not.toHaveProperty('objecttype');
    expect(readPacket(ZC.NOTIFY_STANDENTRY_NPC, [u8, 6], ...looks)).toMatchObject({ objecttype: 6, ...expected });
});

test('structures read as many bytes as their packets have', () => {
    // One date for each of the three sizes of the NPC entry: 41, 42 and 44 bytes.
    const faults = [20_031_223, 20_071_127, 20_180_620].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual([[], [], ['NOTIFY_STANDENTRY_NPC: 2 of 44 bytes unread']]);
});
