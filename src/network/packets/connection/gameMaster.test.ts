/*
 * Checks the bytes of the captcha packets, the list of players in range, announcements and the
 * numbered placeholders. Replies are read from typed values, and requests are compared byte by
 * byte, including the id and, where there is one, the length.
 */
import { expect, test } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { bytes, i32, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './gameMaster';

/**
 * Each byte could expose a conversion: 0 would end a zero-terminated string, while 0x81 and 0xff
 * would take two bytes each in UTF-8.
 */
const KEY = [0x81, 0, 0xff, 0x7f];

test('a captcha key is sent back with exactly the same bytes', () => {
    const { captchaKey } = readPacket(ZC.ACK_UPLOAD_MACRO_DETECTOR, [bytes, Uint8Array.from(KEY)], [i32, 0]);
    const piece = Object.assign(new CZ.UPLOAD_MACRO_DETECTOR_CAPTCHA(), { captchaKey });
    // The length 8 covers the id, the length itself and the key. An imageData that was never set
    // adds nothing.
    expect(sentBytes(piece)).toEqual([0x54, 0x0a, 8, 0, ...KEY]);
    piece.imageData = Uint8Array.of(0, 200, 0);
    expect(sentBytes(piece)).toEqual([0x54, 0x0a, 11, 0, ...KEY, 0, 200, 0]);
});

test('a part of the captcha image can be kept after its packet', () => {
    const piece = readPacket(ZC.APPLY_MACRO_DETECTOR_CAPTCHA, [bytes, Uint8Array.of(...KEY, 0, 200, 0)]);
    expect([...piece.imageData]).toEqual([0, 200, 0]);
    // A buffer of exactly 3 bytes shows that the image is a copy. A view would refer to the larger
    // buffer of the packet.
    expect(piece.imageData.buffer.byteLength).toBe(3);
    expect(readPacket(ZC.PREVIEW_MACRO_DETECTOR_CAPTCHA, [bytes, Uint8Array.from(KEY)]).imageData).toHaveLength(0);
});

test('players in range, announcements and placeholders', () => {
    expect(readPacket(ZC.ACK_PLAYER_AID_IN_RANGE, [u32, 7], [u32, 8])).toEqual({ AID: [7, 8] });
    // The 2 bytes left after the first AID are too few for another, which must throw and not be
    // dropped.
    expect(() => readPacket(ZC.ACK_PLAYER_AID_IN_RANGE, [u32, 7], [u16, 8])).toThrow(RangeError);
    expect(sentBytes(Object.assign(new CZ.BROADCAST(), { msg: 'abc' }))).toEqual([0x99, 0, 8, 0, 0x61, 0x62, 0x63, 0]);
    // Placeholder 17 lies 16 after the first id: 0x0884 + 16 = 0x0894.
    expect(sentBytes(new CZ.REASSEMBLY_AUTH17())).toEqual([0x94, 8]);
    expect([ZC.REASSEMBLY_AUTH01.id, ZC.REASSEMBLY_AUTH42.id]).toEqual([0x085a, 0x0883]);
});

test('structures read as many bytes as their packets have', () => {
    expect(findSizeFaults(ZC)).toEqual([]);
});
