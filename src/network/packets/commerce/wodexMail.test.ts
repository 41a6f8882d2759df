/*
 * Checks the mail packets byte by byte: ids beyond 32 bits, text lengths, and where lists and
 * attachments put their fields. Replies are assembled from typed values in packet order, and the
 * last test compares sizes at four client dates.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, i16, str, u8, u32, u64 } from '../layout/fields';
import { CZ, ZC } from './wodexMail';

test('requests contain the whole id of a mail', () => {
    // This id needs a 33rd bit, so a field of four bytes would lose the 1 in the fifth byte of the
    // id.
    const taken = Object.assign(new CZ.REQ_ZENY_FROM_WODEX(), { openType: 2, MailID: 2 ** 32 + 7 });
    expect(sentBytes(taken)).toEqual([0xf1, 9, 7, 0, 0, 0, 1, 0, 0, 0, 2]);
});

test('the title and the body of a mail end with a zero byte', () => {
    // Lengths count bytes, not characters: é takes two, so the title has 2 + 1 + 1 = 4.
    const text = { Titlelength: 4, Bodylength: 4, title: 'é!\0', body: 'abc\0' };
    PACKETVER.addSupport(0, [[CZ.REQ_SEND_WODEX, 0x0a6e, -1]]);
    const sent = sentBytes(Object.assign(new CZ.REQ_SEND_WODEX(), text));
    // The part before the texts has 68 bytes: 4 for id and length, 48 for two names, 8 for zeny, 4
    // for the text lengths and 4 for CharID.
    expect([sent.length, sent[2]]).toEqual([68 + 8, 68 + 8]);
    expect(sent.slice(-8)).toEqual([0xc3, 0xa9, 0x21, 0, 0x61, 0x62, 0x63, 0]);
});

/**
 * Fields of a listed mail after its tab, in the order of the newer list. The title must be ASCII,
 * as its length is taken in characters.
 */
const listed = (title: string) =>
    [
        [u64, 7],
        [u8, 0],
        [u8, 4],
        [str(24), 'Ann'],
        [u32, 1],
        [i16, title.length],
        [str(title.length), title],
    ] as const;

test('the tab of a mailbox list stands in its header or in every entry', () => {
    const [id, read, type, sender, ...rest] = listed('Hi');
    // The older list has tab, count and end mark first, and a registration time before the expiry
    // time.
    const old = readPacket(ZC.ACK_WODEX_LIST, [u8, 1], [u8, 1], [u8, 1], id, read, type, sender, [u32, 9], ...rest);
    expect(old.MailList).toMatchObject([{ openType: 1, MailID: 7, regDateTime: 9, expireDateTime: 1, title: 'Hi' }]);
    // After the end mark, each entry starts with its own tab. An empty title must not stop the
    // reading.
    const recent = readPacket(ZC.ACK_WODEX_LIST3, [u8, 1], [u8, 0], ...listed('Hello'), [u8, 2], ...listed(''));
    expect(recent.MailList).toMatchObject([
        { openType: 0, title: 'Hello' },
        { openType: 2, title: '' },
    ]);
});

test('newer attachments have refining level and grade after the options', () => {
    PACKETVER.value = 20_181_121;
    const head = [
        [u8, 0],
        [u64, 7],
        [i16, 2],
        [u64, 500],
        [u8, 1],
        [str(2), 'Hi'],
    ] as const;
    // The 58 zeros fill an attachment up to the end of its options.
    const mail = readPacket(ZC.ACK_READ_WODEX2, ...head, [bytes, new Uint8Array(58)], [u8, 9], [u8, 2]);
    expect(mail).toMatchObject({ Textcontent: 'Hi', zeny: 500, ItemList: [{ RefiningLevel: 9, grade: 2 }] });
    // The older record has the same 59 bytes without a grade, with the refining level before the
    // slot.
    expect(readPacket(ZC.ACK_READ_WODEX, ...head, [bytes, new Uint8Array(59)]).ItemList).toHaveLength(1);
});

test('structures read as many bytes as their packets have', () => {
    const faults = [20_180_620, 20_181_121, 20_191_016, 20_191_224].map((date) => {
        PACKETVER.value = date;
        return findSizeFaults(ZC);
    });
    expect(faults).toEqual(faults.map(() => []));
});
