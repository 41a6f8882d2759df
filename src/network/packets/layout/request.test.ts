/*
 * Checks the exact bytes of requests built from small field lists, with ids in the low byte first.
 * Layouts and dated fields are chosen when a request is built, so one object gives different
 * packets as `PACKETVER.value` changes. That value is global, so each test that depends on the
 * date sets it before sending.
 */
import { expect, test } from 'vitest';
import { sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { always, byDate, group, list, secret, str, textAndZero, u8, u16, u32 } from './fields';
import { datedRequest, request } from './request';

test('the length counts the bytes of a text, not its characters', () => {
    const Chat = request(0x0096, { receiver: str(4), msg: textAndZero });
    const chat = new Chat();
    Object.assign(chat, { receiver: 'Ann', msg: 'né' });
    // Counting characters gives 4 + 4 + 3 = 11, but "é" takes two bytes, so the length sent must
    // be 12.
    expect(sentBytes(chat)).toEqual([0x96, 0, 12, 0, 0x41, 0x6e, 0x6e, 0, 0x6e, 0xc3, 0xa9, 0]);
    expect(sentBytes(chat)).toEqual(sentBytes(chat));
});

test('lists of records and fields by client date', () => {
    const Order = request(0x00c8, {
        shop: byDate(20_180_101, u16),
        items: list(group({ ITID: byDate(20_181_121, u32, u16), count: u8 })),
    });
    const order = new Order();
    order.items = [{ ITID: 501, count: 2 }];
    PACKETVER.value = 20_171_231;
    // The shop has no earlier field, so it takes no bytes here: 4 + 2 + 1 = 7.
    expect(sentBytes(order)).toEqual([0xc8, 0, 7, 0, 0xf5, 1, 2]);
    PACKETVER.value = 20_181_121;
    expect(sentBytes(order)).toEqual([0xc8, 0, 11, 0, 0, 0, 0xf5, 1, 0, 0, 2]);
});

test('a request uses the id, size and offsets of its newest layout', () => {
    const Enter = datedRequest({ AID: u32, Sex: u8 });
    PACKETVER.addSupport(20_040_713, [[Enter, 0x0072, 10, 3, 9]]);
    PACKETVER.addSupport(20_101_124, [[Enter, 0x0436, 7]]);
    // The size 2 is less than the fields need, so the packet still grows to 2 + 4 + 1 = 7 bytes.
    PACKETVER.addSupport(20_130_320, [[Enter, 0x0437, 2]]);
    const enter = new Enter();
    Object.assign(enter, { AID: 5, Sex: 1 });
    // The first date is older than every layout, and gets the oldest one.
    const sent = [20_031_223, 20_101_123, 20_101_124, 20_180_620].map((date) => {
        PACKETVER.value = date;
        return sentBytes(enter);
    });
    const spread = [0x72, 0, 0, 5, 0, 0, 0, 0, 0, 1];
    expect(sent).toEqual([spread, spread, [0x36, 4, 5, 0, 0, 0, 1], [0x37, 4, 5, 0, 0, 0, 1]]);
    expect(() => new (datedRequest({}))().build()).toThrow('no layout');
});

test('a fixed value is sent, but is not a field of the request', () => {
    const Check = request(0x07e7, { length: always(u16, 32), PIN: secret(str(4)) });
    const check = new Check();
    // `always` has no initial value, so no property is created for it.
    expect(Object.keys(check)).toEqual(['PIN']);
    check.PIN = '1234';
    expect(sentBytes(check)).toEqual([0xe7, 7, 32, 0, 0x31, 0x32, 0x33, 0x34]);
    expect(check.withoutSecrets().PIN).toBe('****');
});
