/*
 * Checks purchases and offers of the shops at client dates around the changes of their layouts,
 * and how a market that is cut short is read. Client dates are set through the shared
 * `PACKETVER.value`, which stays set for the tests after it.
 */
import { expect, test, vi } from 'vitest';
import { findSizeFaults, readPacket, sentBytes } from '../../../../tools/testing/packetFixtures';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { bytes, type Field, i32, u8, u16, u32 } from '../layout/fields';
import { CZ, ZC } from './npcShops';

test('item ids became wider in purchases', () => {
    const purchase = new CZ.PC_PURCHASE_ITEMLIST();
    purchase.itemList = [{ count: 3, ITID: 501 }];
    const barter = new CZ.NPC_BARTER_MARKET_PURCHASE();
    barter.itemList = [{ itemId: 501, amount: 1, invIndex: -1, shopIndex: 2 }];
    // The last day with ids of two bytes and the first with ids of four.
    const sent = [20_181_120, 20_181_121].map((date) => {
        PACKETVER.value = date;
        return [sentBytes(purchase), sentBytes(barter)];
    });
    // Each purchase has one item, so it grows by 2 bytes, from 8 to 10 and from 16 to 18. The
    // `invIndex` of -1 is sent as 0xff, 0xff.
    expect(sent).toEqual([
        [
            [0xc8, 0, 8, 0, 3, 0, 0xf5, 1],
            [0x0f, 0x0b, 16, 0, 0xf5, 1, 1, 0, 0, 0, 0xff, 0xff, 2, 0, 0, 0],
        ],
        [
            [0xc8, 0, 10, 0, 3, 0, 0xf5, 1, 0, 0],
            [0x0f, 0x0b, 18, 0, 0xf5, 1, 0, 0, 1, 0, 0, 0, 0xff, 0xff, 2, 0, 0, 0],
        ],
    ]);
});

/**
 * The bytes of one offer at the three dates of the test below. A barter offer has two item ids, so
 * it grows by 4 bytes at the second date, and by 6 for its look at the third.
 * `PC_PURCHASE_ITEMLIST2` has wide ids from the start.
 */
const LISTS = [
    { name: 'PC_PURCHASE_ITEMLIST', lengths: [11, 13, 13] },
    { name: 'PC_PURCHASE_ITEMLIST2', lengths: [19, 19, 19] },
    { name: 'NPC_MARKET_OPEN', lengths: [13, 15, 15] },
    { name: 'NPC_MARKET_OPEN2', lengths: [17, 19, 19] },
    { name: 'NPC_BARTER_MARKET_ITEMINFO', lengths: [21, 25, 31] },
] as const;
test('the offers of shops at three client dates', () => {
    const counts = LISTS.map(({ name, lengths }) =>
        [20_180_620, 20_181_121, 20_210_203].map((date, i) => {
            PACKETVER.value = date;
            // Twice the size of an offer must give two offers; a wrong width would give another
            // number.
            return readPacket<{ itemList: object[] }>(ZC[name], [bytes, new Uint8Array(2 * lengths[i])]).itemList
                .length;
        }),
    );
    expect(counts).toEqual(LISTS.map(() => [2, 2, 2]));
});

test('an expanded barter market that is cut short shows the offers that have arrived', () => {
    // At this date ids have two bytes and offers have no look, which is the form that the fields
    // below build.
    PACKETVER.value = 20_180_620;
    // Keeps the expected errors out of the test output and records them for the comparison.
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const item = (ITID: number, currencies: number): [Field<number>, number][] => [
        [u16, ITID],
        [u16, 4],
        ...[30, 10, 0, 500, currencies].map((value): [Field<number>, number] => [u32, value]),
    ];
    const currency: [Field<number>, number][] = [
        [u16, 909],
        [u16, 7],
        [u32, 2],
        [u16, 3],
    ];
    // Three offers are announced, but the second has one of its two currencies, and a single byte
    // is left after it.
    const market = readPacket(
        ZC.NPC_EXPANDED_BARTER_MARKET_ITEMINFO,
        [i32, 3],
        ...item(501, 1),
        ...currency,
        ...item(502, 2),
        ...currency,
        [u8, 0],
    );
    const paid = { ITID: 909, refine_level: 7, amount: 2, type: 3 };
    expect(market.itemList).toMatchObject([
        { ITID: 501, price: 500, viewSprite: 0, RefiningLevel: 0, currencyList: [paid] },
        { ITID: 502, currency_count: 2, currencyList: [paid] },
    ]);
    // The missing currency is reported first, then the missing third offer.
    expect(log.mock.calls.flat()).toEqual([
        'Attempted to read beyond packet bounds in currencies',
        'Attempted to read beyond packet bounds',
    ]);
    log.mockRestore();
});

test('structures read as many bytes as their packets have', () => {
    expect(findSizeFaults(ZC)).toEqual([]);
});
