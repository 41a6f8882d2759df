import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MobileShopController, type ShopState } from './MobileShopController';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A shop that is ready, with item 1 at 2,000 tokens, and 5 of 9 left of item 2 at 10. */
function openShop(carried = 40_000) {
    const stage = { who: 'Rowan', sent: [] as unknown[], state: {} as Readonly<ShopState> };
    const shop = MobileShopController({
        send: (kind, data) => stage.sent.push(data ?? kind),
        command: (text) => stage.sent.push(text),
        identity: () => stage.who,
    });
    shop.subscribe((state) => Object.assign(stage, { state }));
    shop.open();
    shop.packet('list', {
        tabNum: 3,
        items: [
            { itemId: 1, price: 2000 },
            { itemId: 2, price: 10 },
            { itemId: 3, price: 0 },
        ],
    });
    shop.packet('open', { cashPoints: carried });
    shop.consume(`HVLShop|status|1|1|500|${carried}`);
    shop.consume('HVLShopStock|1|2|5|9');
    stage.sent.length = 0;
    return Object.assign(stage, { shop });
}

test.each([
    ['up to 30,000 tokens', 40_000, [1, 15, 2000], true],
    ['more than 30,000 tokens', 40_000, [1, 16, 2000], false],
    ['for more tokens than are carried', 3999, [1, 2, 2000], false],
    ['at another price', 40_000, [1, 1, 1999], false],
    ['half a piece', 40_000, [2, 1.5, 10], false],
    ['more than the stock', 40_000, [2, 6, 10], false],
    ['a row without a price', 40_000, [3, 1, 0], false],
])('buying %s', (_name, carried, [itemId, amount, price], isSent) => {
    const { shop, sent } = openShop(carried);
    expect(shop.buy(itemId, amount, price)).toBe(isSent);
    expect(sent).toEqual(isSent ? [{ itemId, amount, tab: 3 }] : []);
});

test('an unanswered purchase is never repeated, and a late answer still completes it', () => {
    const stage = openShop();
    const { shop, sent } = stage;
    shop.buy(2, 3, 10);
    vi.advanceTimersByTime(15_000);
    shop.close();
    shop.open();
    expect([shop.buy(2, 1, 10), shop.withdraw(1), sent.length]).toEqual([false, false, 1]);
    expect(stage.state).toMatchObject({ busy: true, message: expect.stringContaining('not confirmed') });

    expect(shop.packet('result', { result: 0, cashPoints: 70 })).toBe(true);
    expect(stage.state).toMatchObject({ busy: false, carried: 70, stock: { 2: { remaining: 2 } } });
    expect([stage.state.receipt, sent[1]]).toEqual([
        { id: 1, kind: 'buy', itemId: 2, success: true },
        '@hvlmobileshop status 2',
    ]);
});

test.each([
    ['the server is told afterwards', false, 1],
    ["the server's shop stays open for the cash shop window, which has opened it since", true, 0],
])('a shop that is closed during a purchase still gets the answer, and %s', (_name, isWindowOpened, closings) => {
    const { shop, sent } = openShop();
    const countClosings = () => sent.filter((request) => request === 'close').length;
    shop.buy(2, 3, 10);
    shop.close();
    const opened = () => shop.packet('open', { cashPoints: 70 });
    if (isWindowOpened) expect(opened()).toBe(false);
    expect([countClosings(), shop.packet('result', { result: 0, cashPoints: 70 }), opened()]).toEqual([0, true, false]);
    expect(countClosings()).toBe(closings);
});

test('after a lost connection the shop must be loaded again before the next purchase', () => {
    const stage = openShop();
    const { shop } = stage;
    shop.buy(2, 3, 10);
    vi.advanceTimersByTime(15_000);
    shop.reconnect();
    expect(stage.state).toMatchObject({ busy: false, receipt: { kind: 'buy', success: false } });
    expect([stage.state.message, shop.buy(2, 3, 10)]).toEqual([expect.stringContaining('Check your inventory'), false]);
    shop.open();
    shop.packet('open', { cashPoints: 100 });
    shop.packet('list', { tabNum: 3, items: [{ itemId: 2, price: 10 }] });
    expect(shop.buy(2, 3, 10)).toBe(true);
});

test('a transfer ends only with the answer to its own number, and then opens the shop again', () => {
    const stage = openShop(0);
    const { shop, sent } = stage;
    expect([shop.withdraw(501), shop.withdraw(200)]).toEqual([false, true]);
    const lines = ['HVLShop|withdraw|1|1|0|0', 'Hazel : HVLShop|withdraw|2|1|0|0', 'HVLShop|withdraw|2|1|0|0\n'];
    expect([lines.map((line) => shop.consume(line)), stage.state.busy]).toEqual([[true, false, false], true]);
    shop.consume('HVLShop|withdraw|2|1|300|200');
    expect(stage.state).toMatchObject({ busy: false, wallet: 300, carried: 200, receipt: { success: true } });
    expect(sent).toEqual(['@hvlmobileshop withdraw 200 2', 'open']);
});

test('another character starts with an empty shop, and gets no answers meant for the earlier one', () => {
    const stage = openShop();
    stage.shop.buy(2, 1, 10);
    stage.who = 'Wren';
    expect(stage.shop.packet('result', { result: 0, cashPoints: 1 })).toBe(false);
    stage.shop.open();
    stage.shop.consume('HVLShop|status|1|1|7|7');
    vi.runAllTimers();
    expect(stage.state).toMatchObject({ ready: false, busy: false, items: [], carried: null, wallet: null });
    expect(stage.state.message).toContain('Connecting');
});
