/*
 * Turns bytes into chat packets and packets into bytes, to pin down layouts that depend on the
 * form of a whisper or on the client date in the shared PACKETVER.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { i32, str, text } from '../layout/fields';
import { CZ, ZC } from './chat';

const SENDER = [str(24), 'Mia'] as const;

/**
 * The last two have no flag: 'hello' offers four bytes that are neither 0 nor 1, and 'hi' is too
 * short to be tried at all.
 */
const WHISPERS = [
    { name: 'from a player', sent: [[i32, 0] as const, [text, 'hello'] as const], msg: 'hello', isAdmin: 0 },
    { name: 'from a game master', sent: [[i32, 1] as const, [text, 'hi'] as const], msg: 'hi', isAdmin: 1 },
    { name: 'of an older server', sent: [[text, 'hello'] as const], msg: 'hello' },
    { name: 'of an older server, shorter than the flag', sent: [[text, 'hi'] as const], msg: 'hi' },
];
for (const { name, sent, ...whisper } of WHISPERS) {
    test(`a whisper ${name}`, () => {
        expect(readPacket(ZC.WHISPER, SENDER, ...sent)).toMatchObject({ sender: 'Mia', ...whisper });
    });
}

test('a chat line ends with a zero byte, and its length counts bytes instead of characters', () => {
    PACKETVER.addSupport(0, [[CZ.REQUEST_CHAT, 0x008c, -1]]);
    const chat = new CZ.REQUEST_CHAT();
    chat.msg = 'Zoé';
    // The length 9 is 2 for the id, 2 for the length itself, 4 for the text in UTF-8 and 1 for the
    // zero.
    expect(sentBytes(chat)).toEqual([0x8c, 0, 9, 0, 0x5a, 0x6f, 0xc3, 0xa9, 0]);
});

test('the title of a chat room has no zero byte at its end, and logs do not show the password', () => {
    const room = new CZ.CREATE_CHATROOM();
    Object.assign(room, { size: 20, type: 1, passwd: 'opensesame', title: 'Hi' });
    // The password is cut to its field of eight bytes, so the length is 2 + 2 + 2 + 1 + 8 + 2 =
    // 17.
    expect(sentBytes(room)).toEqual([0xd5, 0, 17, 0, 20, 0, 1, ...new TextEncoder().encode('opensesaHi')]);
    expect(room.withoutSecrets().passwd).toBe('********');
});

test.each([20_180_620, 20_181_121])('structures read as many bytes as their packets have at %i', (date) => {
    PACKETVER.value = date;
    // This packet has no reader, so the 5 bytes after its id stay unread.
    expect(findSizeFaults(ZC)).toEqual(['EMOTION_FAIL: 5 of 7 bytes unread']);
});
