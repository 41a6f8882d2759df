import { describe, expect, test } from 'vitest';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { findDeposit, findWithdrawal } from './Bank/bankAmounts';
import { CashCart } from './CashShop/CashCart';
import { Basket, type BasketRules, type StoreEntry, UNLIMITED } from './NpcStore/Basket';
import { type DraftEntry, ShopDraft } from './Vending/ShopDraft';

const CAP = 2_147_483_647;

test.each([
    [findDeposit, 'MAX', 0, 100, 100],
    [findDeposit, 'MAX', 5, 0, { line: 2785, chat: 2770 }],
    [findDeposit, 'MAX', CAP - 10, 100, 10],
    [findDeposit, '500', 0, 100, 500],
    [findDeposit, '', 0, 100, { line: 2781, chat: 2779 }],
    [findDeposit, '0', 0, 100, { line: 2784, chat: 2769 }],
    [findDeposit, '12a', 0, 100, { line: 2782, chat: 2488 }],
    [findDeposit, '2147483648', 0, 100, { line: 2783, chat: 2768 }],
    [findWithdrawal, 'MAX', 100, CAP - 30, 30],
    [findWithdrawal, '31', 100, CAP - 30, { line: 2787, chat: 2459 }],
])('bank: %o of "%s" with %i saved and %i on hand', (find, text, balance, onHand, outcome) => {
    expect(find(text, balance, onHand)).toEqual(outcome);
});

describe('a basket', () => {
    const cases: [string, Partial<StoreEntry>, Partial<BasketRules>, number[], number, number[]?][] = [
        ['takes what is offered at most', { count: 3 }, { testsZeny: true }, [10], 3],
        ['tests the zeny for all that was asked', { count: 3 }, { testsZeny: true }, [11], 0, [55]],
        ['goes by the reduced price', { discountprice: 5 }, { testsZeny: true }, [20, 1], 20, [55]],
        ['holds no more than the request carries', {}, {}, [30_000, 30_000], 32_767],
        ['takes a weapon once', { type: ItemTypes.WEAPON }, { takesSinglesOnce: true }, [1, 1], 1],
        ['stays as it was when too heavy', { weight: 20 }, { testsWeight: true }, [2, 1], 2, [56]],
        ['keeps more than a buyer wants', { count: 9, maxCount: 4 }, {}, [5], 5, [1739, 4]],
        ['takes no amount below 1', {}, {}, [2, -1], 2],
    ];
    test.each(cases)('%s', (_name, offer, rules, amounts, amount, notice = undefined) => {
        const basket = new Basket();
        basket.fill([{ index: 7, ITID: 1, type: 0, price: 10, count: UNLIMITED, ...offer }], {
            maxAmount: 32_767,
            ...rules,
        });
        const notices = amounts.map((asked) => basket.add(7, asked, { zeny: 100, spareWeight: 50 }));
        expect([basket.amountOf(7), notices.at(-1)]).toEqual([amount, notice]);
    });
});

describe('a shop that is set up', () => {
    function draftOf(isBuying: boolean, IsIdentified = 1) {
        const draft = Object.assign(new ShopDraft(), { isBuying, slotLimit: 1 });
        draft.fill([{ index: 2, ITID: 501, type: 0, count: 10, IsIdentified }]);
        const counts = () => [draft.available, draft.shop].map((list) => list.get(2)?.count);
        return { draft, source: draft.getSource(2) as DraftEntry, counts };
    }

    test('sells no more than the cart holds, at the last price', () => {
        const { draft, source, counts } = draftOf(false);
        draft.add(source, 4, 100);
        draft.add(source, 10, 90);
        expect(counts()).toEqual([undefined, 10]);
        draft.takeOut(source, 3);
        expect([counts(), draft.storeList[0].price]).toEqual([[3, 7], 90]);
    });

    test('refuses each mistake with its own message', () => {
        const { draft, source } = draftOf(true);
        expect([draft.checkAmount(999, 9000), draft.checkAmount(1000, 9000), draft.checkAmount(9999, 0)]).toEqual([
            undefined,
            1728,
            1742,
        ]);
        expect(draft.check('', 0, 50)).toBe(2494);
        draft.add(source, 25, 2);
        expect([51, 0, 50].map((limit) => draft.check('', limit, 50))).toEqual([3683, 1730, 225]);
        const unknown = draftOf(false, 0);
        expect([unknown.draft.add(unknown.source, 1, 1), unknown.counts()]).toEqual([603, [10, undefined]]);
    });
});

describe('the cash cart', () => {
    const item = (itemId: number) => ({ itemId, price: 10, tab: 0 });

    test('holds 8 lines of 1 to 99', () => {
        const cart = new CashCart();
        for (let id = 1; id <= 8; id++) cart.add(item(id));
        const refusals = [
            cart.add(item(9)),
            cart.add(item(1), 500),
            cart.add(item(1)),
            cart.add(item(2), -4),
            cart.takeOne(2),
        ];
        expect([refusals, cart.total]).toEqual([['full', undefined, 'most', undefined, 'least'], 1060]);
    });

    test('keeps only a refused line, and counts anew for the next purchase', () => {
        const cart = new CashCart();
        for (const id of [1, 2, 3]) cart.add(item(id));
        cart.startPurchase();
        expect([cart.answer(1, true), cart.answer(2, false), cart.answer(3, true)]).toEqual([false, false, false]);
        expect(cart.startPurchase()).toMatchObject([{ itemId: 2 }]);
        expect(cart.answer(2, true)).toBe(true);
    });

    test.each([true, false])('takes an answer that names no item for the whole purchase: %s', (isBought) => {
        const cart = new CashCart();
        for (const id of [1, 2]) cart.add(item(id));
        cart.startPurchase();
        expect([cart.answer(0, isBought), cart.isAnswered, cart.lines.length]).toEqual([
            isBought,
            true,
            isBought ? 0 : 2,
        ]);
    });

    test('keeps items that are added while a purchase is awaited', () => {
        const cart = new CashCart();
        cart.add(item(1));
        cart.startPurchase();
        cart.add(item(2));
        expect(cart.answer(1, true)).toBe(true);
        cart.add(item(1));
        expect(cart.answer(1, true), 'the same answer again').toBe(false);
        expect(cart.lines).toMatchObject([{ itemId: 2 }, { itemId: 1 }]);
    });
});
