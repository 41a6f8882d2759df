/*
 * Checks the length of a letter as it is sent, and how mails and the bank balance are read.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { bytes, i16, i32, str, u8, u32 } from '../layout/fields';
import { CZ, ZC } from './mailAndBank';

test('the length of a letter counts the bytes of its text', () => {
    const letter = new CZ.MAIL_SEND();
    // Without text a letter has 2 + 2 + 24 + 40 + 1 = 69 bytes. The é takes two bytes, so "abé"
    // adds 4, while byte 68 repeats the `msg_len` that was set.
    const lengths = ['', 'abc', 'abé'].map((msg) => {
        const sent = sentBytes(Object.assign(letter, { msg, msg_len: msg.length }));
        return [sent.length, sent[2], sent[68]];
    });
    expect(lengths).toEqual([
        [69, 69, 0],
        [72, 72, 3],
        [73, 73, 3],
    ]);
});

test('mails and the bank balance', () => {
    // The 146 bytes after the number make two mails of 73.
    const { mailList } = readPacket(
        ZC.MAIL_REQ_GET_LIST,
        [i32, 9],
        [u32, 7],
        [str(40), 'Hi'],
        [bytes, new Uint8Array(102)],
    );
    expect(mailList).toMatchObject([{ MailID: 7, HEADER: 'Hi' }, { MailID: 0 }]);
    // The text runs to the end of the packet, whatever `msg_len` says.
    const mail = readPacket(ZC.MAIL_REQ_OPEN, [i32, 7], [bytes, new Uint8Array(91)], [u8, 1], [str(5), 'Hello']);
    expect(mail).toMatchObject({ MailID: 7, msg_len: 1, msg: 'Hello' });
    expect(readPacket(ZC.BANKING_CHECK, [i32, 500], [i16, 1], [i32, -1])).toEqual({ money: 500, reason: 1 });
});

test('structures read as many bytes as their packets have', () => {
    // The id, `money` and `reason` make up 8 of the 12 bytes.
    expect(findSizeFaults(ZC)).toEqual(['BANKING_CHECK: 4 of 12 bytes unread']);
});
