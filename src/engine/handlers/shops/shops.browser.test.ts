import { afterEach, beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { Session } from '../../../core/state/Session';
import { getMessage } from '../../../db/lookups/messages';
import { onServerTime } from '../../../network/keepAlive';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { cart } from '../../../player/belongings/cart';
import { character } from '../../../player/status/character';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import { deepElementFromPoint } from '../../../ui/drag/deepElementFromPoint';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { Bank } from '../../../windows/shops/Bank/Bank';
import { CashShop } from '../../../windows/shops/CashShop/CashShop';
import { NpcStore } from '../../../windows/shops/NpcStore/NpcStore';
import { Vending } from '../../../windows/shops/Vending/Vending';
import { VendingReport } from '../../../windows/shops/VendingReport/VendingReport';
import { VendingShop } from '../../../windows/shops/VendingShop/VendingShop';
import { mapWindows } from '../../map/mapWindows';
import { BankHandlers } from './BankHandlers';
import { CashShopHandlers, setMobileShopController } from './CashShopHandlers';
import { StoreHandlers } from './StoreHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([StoreHandlers, BankHandlers, CashShopHandlers], {
    date: 20_250_716,
    config: { enableCashShop: true },
});

const slot = { card1: 0, card2: 0, card3: 0, card4: 0 };
const look = { viewSprite: 0, location: 0 };
const draught = { index: 2, ITID: 501, type: 0, count: 10, IsIdentified: 1, IsDamaged: 0, RefiningLevel: 0, slot };
const knife = { ...draught, index: 3, ITID: 1201, type: 5, count: 1 };
const textsOf = (window: GUIComponent, selector: string) =>
    window.queryAll(selector).map((element) => element.textContent);
const press = (key: string, keyCode: number) => window.dispatchEvent(new KeyboardEvent('keydown', { key, keyCode }));

function confirmBoxes(): void {
    for (const box of document.querySelectorAll('#WinMSG, #WinPrompt'))
        box.shadowRoot?.querySelector('button')?.click();
}

/** Drags a row onto a pane, and answers the prompts that follow. */
function drag(window: GUIComponent, row: string, pane: string, ...answers: number[]): void {
    const event = { dataTransfer: new DataTransfer(), bubbles: true };
    window.query(row).dispatchEvent(new DragEvent('dragstart', event));
    window.query(pane).dispatchEvent(new DragEvent('drop', event));
    for (const answer of answers) {
        InputBox.query<HTMLInputElement>('input').value = String(answer);
        InputBox.query('ui-button').click();
    }
}
const choose = (...answers: number[]) => drag(NpcStore, '.InputWindow .item', '.OutputWindow', ...answers);

beforeEach(async () => {
    await setScreen(900, 660);
    Object.assign(stay.player, { money: 1000, weight: 0, max_weight: 1000 });
    bag.setItems([{ ...draught }, { ...knife }]);
});
afterEach(() => {
    NpcStore.remove();
    confirmBoxes();
});

test('no packet of zeros or unknown ids breaks a handler', () => {
    expect(stay.findThrowingHandlers()).toEqual([]);
});

describe('dealers', () => {
    const goods = { itemList: [{ ITID: 501, type: 0, price: 1250, discountprice: 50, ...look }] };

    test('a purchase stays open until its result, and the shop is left once', async () => {
        stay.receive(ZC.PC_PURCHASE_ITEMLIST2, goods);
        choose(21);
        choose(3);
        expect(textsOf(NpcStore, '.OutputWindow :is(.count, .price, [data-part=zeny] .total)')).toEqual([
            '3',
            '1,250 -> 50',
            '150',
        ]);
        await takeShot('shop-dealer');
        NpcStore.query('.buy').click();
        expect(stay.requests).toMatchObject([{ itemList: [{ ITID: 501, count: 3 }] }]);
        stay.receive(ZC.PC_PURCHASE_RESULT, { result: 0 });
        NpcStore.remove();
        expect([stay.sent(CZ.NPC_TRADE_QUIT).length, Session.FreezeUI]).toEqual([1, false]);
        expect(stay.texts).toEqual([getMessage(55), getMessage(54)]);
    });

    test.each(['.buy', '.cancel'])('a double tap on the button of the amount does not also press %s', (button) => {
        stay.receive(ZC.PC_PURCHASE_ITEMLIST2, goods);
        choose();
        InputBox.query<HTMLInputElement>('input').value = '3';
        const tap = { bubbles: true, composed: true, pointerType: 'touch', detail: 1 };
        for (const target of [InputBox.query('ui-button'), NpcStore.query(button)])
            target.dispatchEvent(new PointerEvent('click', tap));
        expect([InputBox.isShown, NpcStore.isShown, stay.requests]).toEqual([false, true, []]);
    });

    test('an old client leaves by an empty order, whose answer does not count as a purchase', () => {
        PACKETVER.value = 20_120_101;
        stay.receive(ZC.PC_PURCHASE_ITEMLIST, goods);
        NpcStore.remove();
        stay.receive(ZC.PC_PURCHASE_RESULT);
        expect([stay.sent(CZ.PC_PURCHASE_ITEMLIST).length, stay.texts]).toEqual([1, []]);
        stay.receive(ZC.PC_PURCHASE_ITEMLIST, goods);
        choose(2);
        NpcStore.query('.buy').click();
        for (const _answer of [1, 2]) stay.receive(ZC.PC_PURCHASE_RESULT);
        expect(stay.texts).toEqual([getMessage(54)]);
        PACKETVER.value = 20_250_716;
    });

    test('a sale takes the stack that the inventory sends, and its result sends no close request', () => {
        stay.receive(ZC.PC_SELL_ITEMLIST, {
            itemList: [9, 2].map((index) => ({ index, price: 25, overchargeprice: 30 })),
        });
        expect([NpcStore.receiveInventoryItemStack(knife), NpcStore.receiveInventoryItemStack(draught)]).toEqual([
            false,
            true,
        ]);
        expect([NpcStore.queryAll('.InputWindow .item'), NpcStore.calculateCost()]).toEqual([[], 300]);
        drag(NpcStore, '.OutputWindow .item', '.InputWindow', 4);
        NpcStore.query('.sell').click();
        stay.receive(ZC.PC_SELL_RESULT);
        expect(stay.requests).toMatchObject([{ itemList: [{ index: 2, count: 6 }] }]);
    });

    test('an item that leaves the inventory leaves the sale too, even when another one gets its index', () => {
        stay.receive(ZC.PC_SELL_ITEMLIST, {
            itemList: [2, 3].map((index) => ({ index, price: 25, overchargeprice: 25 })),
        });
        for (const entry of [draught, knife]) NpcStore.receiveInventoryItemStack(entry);
        bag.removeItem(2, 4);
        bag.removeItem(3, 1);
        bag.addItem({ ...knife, ITID: 1204 });
        expect([NpcStore.receiveInventoryItemStack(knife), NpcStore.calculateCost()]).toEqual([false, 150]);
        NpcStore.query('.sell').click();
        expect(stay.requests).toMatchObject([{ itemList: [{ index: 2, count: 6 }] }]);
        expect(stay.requests).toHaveLength(1);
    });

    test("a buying store lists what it wants apart from the player's items, and shows names as text", async () => {
        stay.addUnit(77).display.name = '<b>Hazel</b>';
        const itemList = [909, 512, 501].map((ITID) => ({ ITID, type: 0, price: 1_234_567, count: 4 }));
        bag.setItems([
            { ...draught, slot: { ...slot, card1: 254, card3: 9 } },
            { ...draught, index: 4 },
        ]);
        stay.receive(ZC.ACK_ITEMLIST_BUYING_STORE, { AID: 77, UniqueID: 5, limitZeny: 9000, itemList });
        expect(NpcStore.queryAll('.wanted .item').map(({ draggable }) => draggable)).toEqual([false, false, false]);
        drag(NpcStore, '.AvailableItemsWindow .item', '.OutputWindow', 3);
        expect(textsOf(NpcStore, '.seller, .OutputWindow .wanted-amount')).toEqual(['<b>Hazel</b>', '3 ea.']);
        await takeShot('shop-buying');
        NpcStore.query('.sell').click();
        expect(stay.requests).toMatchObject([{ AID: 77, UniqueID: 5, itemList: [{ index: 4, ITID: 501, count: 3 }] }]);
    });

    test('a market shows what was bought, and the next shop its own panes', () => {
        stay.receive(ZC.NPC_MARKET_OPEN2, {
            itemList: [{ ITID: 512, type: 0, price: 15, qty: 1, weight: 1, location: 0 }],
        });
        choose(4);
        NpcStore.query('.buy').click();
        stay.receive(ZC.NPC_MARKET_PURCHASE_RESULT2, { itemList: [{ ITID: 512, qty: 4, price: 15 }] });
        expect(textsOf(NpcStore, '.pane:not([hidden]) :is(.count, .total)')).toEqual(['4', '60']);
        press('Escape', 27);
        expect(stay.sent(CZ.NPC_MARKET_CLOSE)).toHaveLength(1);
        stay.receive(ZC.PC_PURCHASE_ITEMLIST2, goods);
        expect(NpcStore.queryAll('.pane:not([hidden])')).toHaveLength(2);
    });

    test.each([0, 1, 0xffff])('a market that sells nothing does not say that the deal is done: %i', (result) => {
        stay.receive(ZC.NPC_MARKET_OPEN2, {
            itemList: [{ ITID: 512, type: 0, price: 15, qty: 1, weight: 1, location: 0 }],
        });
        choose(4);
        NpcStore.query('.buy').click();
        stay.receive(ZC.NPC_MARKET_PURCHASE_RESULT2, { result });
        expect([stay.texts, textsOf(NpcStore, '[data-part=zeny] .total')]).toEqual([[getMessage(57)], ['0']]);
    });

    test('a barter counts its currency, and names the stack to pay from', () => {
        const barter = {
            ITID: 505,
            type: 0,
            amount: 1,
            currencyITID: 501,
            currencyamount: 5,
            weight: 1,
            index: 8,
            ...look,
        };
        stay.receive(ZC.NPC_BARTER_MARKET_ITEMINFO, { itemList: [barter] });
        choose(3);
        drag(NpcStore, '.OutputWindow .item', '.InputWindow', 1);
        expect(textsOf(NpcStore, '.due')).toEqual(['5', '10']);
        NpcStore.query('.buy').click();
        stay.receive(ZC.PC_CASH_POINT_UPDATE);
        expect(stay.requests).toMatchObject([{ itemList: [{ itemId: 505, amount: 2, invIndex: 2, shopIndex: 8 }] }]);
    });

    test('a barter is paid with the plainest piece that the player has', () => {
        const valued = [
            { RefiningLevel: 7, slot: { ...slot, card1: 4001 } },
            { PlaceETCTab: 4 },
            { RefiningLevel: 1 },
            {},
            { enchantgrade: 1 },
        ];
        bag.setItems(valued.map((more, at) => ({ ...knife, ...more, index: 3 + at })));
        const price = { currencyITID: knife.ITID, currencyamount: 1, weight: 1, index: 0 };
        stay.receive(ZC.NPC_BARTER_MARKET_ITEMINFO, {
            itemList: [{ ITID: 505, type: 0, amount: 1, ...price, ...look }],
        });
        choose(1);
        NpcStore.query('.buy').click();
        expect(stay.requests).toMatchObject([{ itemList: [{ itemId: 505, invIndex: 6 }] }]);
    });

    test.each([
        [360, 640],
        [640, 360],
    ])('on a screen of %i x %i no pane hides another, and a finger moves them', async (width, height) => {
        await setScreen(width, height);
        const currencyList = [909, 1201].map((ITID, i) => ({ ITID, refine_level: i * 7, amount: 3, type: 3 }));
        const barter = {
            ITID: 505,
            type: 0,
            amount: 1,
            weight: 1,
            index: 8,
            price: 1200,
            currency_count: 2,
            RefiningLevel: 0,
        };
        stay.receive(ZC.NPC_EXPANDED_BARTER_MARKET_ITEMINFO, { itemList: [{ ...barter, ...look, currencyList }] });
        choose(2);
        await takeShot(`shop-barter-${width}`);
        for (const control of NpcStore.queryAll('.item .icon, .buy, .cancel, .pane:not([hidden]) .extend')) {
            const { x, y } = centerOf(control);
            await expect.poll(() => deepElementFromPoint(x, y)).toBe(control);
        }
        if (width < height) return;
        const bar = NpcStore.query('.InputWindow .titlebar');
        const { x, y } = centerOf(bar);
        await input.touch('touchStart', { x, y });
        await input.touch('touchMove', { x, y: y + 40 });
        await input.touch('touchEnd');
        await expect.poll(() => centerOf(bar).y).toBeCloseTo(y + 40, -1);
    });
});

describe("the player's own shop", () => {
    test.each([true, false])('goods for a vending store move by a double tap: %s', (isTouchDevice) => {
        onTestFinished(() => {
            Session.isTouchDevice = false;
            Vending.query('.cancel').click();
        });
        Session.isTouchDevice = isTouchDevice;
        cart.setItems([{ ...draught }]);
        stay.receive(ZC.OPENSTORE, { itemcount: 3 });
        Vending.query('.InputWindow .item').dispatchEvent(new MouseEvent('dblclick', { bubbles: true }));
        expect(InputBox.isShown).toBe(isTouchDevice);
    });

    test('a vending store is set up, sold out and reported', async () => {
        cart.setItems([{ ...draught }, { ...knife }]);
        stay.receive(ZC.OPENSTORE, { itemcount: 3 });
        stay.receive(ZC.OPEN_BUYING_STORE, { itemcount: 1 });
        drag(Vending, '.InputWindow [data-index="3"]', '.OutputWindow', 0);
        drag(Vending, '.InputWindow .item', '.OutputWindow', 4, 100);
        drag(Vending, '.InputWindow .item', '.OutputWindow', 1, 1200);
        expect(textsOf(Vending, '.OutputWindow :is(.count, .price)')).toEqual(['5', 'Price: 1,200']);
        Vending.query('.ok').click();
        await takeShot('shop-vending');
        Vending.query<HTMLInputElement>('.shopname').value = '<i>%d</i> and many more words';
        Vending.query('.ok').click();
        expect(stay.sent(CZ.REQ_OPENSTORE2)).toMatchObject([
            { result: 1, storeList: [{ index: 2, count: 5, price: 1200 }] },
        ]);
        expect([Vending.isOpen, cart.items.get(2)?.count]).toEqual([false, 10]);

        stay.receive(ZC.PC_PURCHASE_MYITEMLIST2, {
            itemList: [{ ...draught, count: 5, price: 1200, Options: [], grade: 2 }],
        });
        expect(textsOf(VendingShop, '.titlebar .text')).toEqual(['My shop : <i>%d</i> and many more w...']);
        expect(VendingShop.list[0].enchantgrade).toBe(2);
        await takeShot('shop-own');
        stay.receive(ZC.DELETEITEM_FROM_MCSTORE, { index: 2, count: 1 });
        stay.receive(ZC.DELETEITEM_FROM_MCSTORE2, { index: 2, count: 4, CID: 9, zeny: 4800, date: 1_700_000_000 });
        expect([stay.sent(CZ.REQ_CLOSESTORE).length, VendingShop.isShown, stay.lines.length]).toEqual([1, false, 2]);
        expect(textsOf(VendingReport, '.zeny, .date')).toEqual([
            '',
            '',
            '4,800 Zeny',
            expect.stringMatching(/^11\/1\d - \d\d:\d\d:20$/),
        ]);
        await takeShot('shop-report');
    });

    test('a lost connection closes the own shop, and the next map shows what it has sold', () => {
        const goOn = () => {
            stay.resume();
            UIManager.removeComponents();
            mapWindows.append();
            return [VendingShop.isShown, VendingReport.isShown, stay.lines.length];
        };
        expect(goOn()).toEqual([false, false, 0]);
        stay.receive(ZC.PC_PURCHASE_MYITEMLIST2, { itemList: [{ ...draught, price: 1200, Options: [], grade: 0 }] });
        stay.receive(ZC.DELETEITEM_FROM_MCSTORE2, { index: 2, count: 4, CID: 9, zeny: 4800, date: 1_700_000_000 });
        expect(goOn()).toEqual([false, true, 2]);
        expect([stay.texts.at(-1), textsOf(VendingReport, '.zeny')]).toEqual([
            'Your shop has closed, because the connection was lost.',
            ['4,800 Zeny'],
        ]);
        expect(goOn()).toEqual([false, true, 2]);
        VendingReport.query('.end').click();
        expect(goOn()).toEqual([false, false, 2]);
    });

    test('a price that is entered after the cart has changed counts for the pieces that are left', () => {
        cart.setItems([{ ...draught }, { ...knife }]);
        stay.receive(ZC.OPENSTORE, { itemcount: 3 });
        const priceAfter = (row: string, index: number, taken: number, ...amounts: number[]) => {
            drag(Vending, `.InputWindow ${row}`, '.OutputWindow', ...amounts);
            cart.items.take(index, taken);
            InputBox.query<HTMLInputElement>('input').value = '100';
            InputBox.query('ui-button').click();
        };
        priceAfter('[data-index="2"]', 2, 4, 10);
        priceAfter('[data-index="3"]', 3, 1);
        expect(textsOf(Vending, '.OutputWindow .count')).toEqual(['6']);
        Vending.query('.cancel').click();
    });

    test('a buying store sends the sum of its prices as its limit, and Escape sends nothing', async () => {
        const setUp = () => {
            stay.receive(ZC.OPEN_BUYING_STORE, { itemcount: 2 });
            drag(Vending, '.InputWindow .item', '.OutputWindow', 5, 200);
        };
        setUp();
        await takeShot('shop-buying-setup');
        press('Escape', 27);
        setUp();
        Vending.query<HTMLInputElement>('.shopname').value = 'Draughts';
        Vending.query('.ok').click();
        expect(stay.requests).toMatchObject([{ LimitZeny: 1000, storeList: [{ ITID: 501, count: 5, price: 200 }] }]);
    });
});

test('the bank opens and closes only when the server says so', async () => {
    const click = (...buttons: string[]) => {
        for (const button of buttons) Bank.query(button).click();
    };
    stay.receive(ZC.BANKING_CHECK, { money: 1_234_567 });
    stay.receive(ZC.BANKING_CHECK, { money: 1 });
    click('.max', '.withdraw', '.max', '.plus', '[data-add="100000"]', '.deposit');
    expect(stay.requests).toMatchObject([{ money: 1_234_567 }]);
    character.update({ zeny: 5_000_000 });
    expect(Bank.query('.onhand').textContent).toBe('5,000,000z');
    // An answer must not change what the player has typed meanwhile.
    stay.receive(ZC.ACK_BANKING_WITHDRAW, { reason: 0, money: 0 });
    click('.deposit');
    expect(stay.requests).toMatchObject([{ money: 1_234_567 }, { money: 100_001 }]);
    stay.receive(ZC.ACK_BANKING_DEPOSIT, { reason: 2 });
    expect([Bank.query('.error').textContent, stay.texts]).toEqual([getMessage(2780), [getMessage(2456)]]);
    click('.minus', '.deposit');
    expect(stay.texts.at(-1)).toBe(getMessage(2769));
    await takeShot('shop-bank');
    press('Escape', 27);
    expect([stay.sent(CZ.REQ_BANK_CLOSE).length, Bank.isShown]).toEqual([1, true]);
    stay.receive(ZC.ACK_CLOSE_BANKING);
    expect(Bank.isShown).toBe(false);
});

test('the bank opens below a low screen without scrolling the game away', async () => {
    await setScreen(640, 360);
    Object.assign(Bank.frame.record, { y: 500 });
    stay.receive(ZC.BANKING_CHECK);
    expect([window.scrollY, document.body.scrollTop, Bank.isEditableFocused()]).toEqual([0, 0, true]);
});

test('no shop takes items that are dropped on it from the inventory, or lets them fall to the ground', () => {
    cart.setItems([{ ...draught }]);
    stay.receive(ZC.PC_SELL_ITEMLIST, { itemList: [{ index: 2, price: 25, overchargeprice: 25 }] });
    stay.receive(ZC.OPENSTORE, { itemcount: 3 });
    stay.receive(ZC.PC_PURCHASE_MYITEMLIST2);
    stay.receive(ZC.SE_CASHSHOP_OPEN3);
    const lists = [NpcStore, Vending].map((shop) => shop.query('.OutputWindow .list'));
    for (const list of [...lists, VendingShop.query('.content'), CashShop.query('.lines')]) {
        const dataTransfer = new DataTransfer();
        dataTransfer.setData('Text', JSON.stringify({ type: 'item', from: 'Inventory', data: draught }));
        const fellThrough = list.dispatchEvent(
            new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }),
        );
        expect([fellThrough, list.childElementCount, InputBox.isShown]).toEqual([false, 0, false]);
    }
    expect(stay.requests).toEqual([]);
});

describe('the cash shop', () => {
    const list = (tabNum: number, ...ids: number[]) =>
        stay.receive(ZC.ACK_SCHEDULER_CASHITEM, { tabNum, items: ids.map((itemId) => ({ itemId, price: 10 })) });

    function search(text: string): void {
        CashShop.query<HTMLInputElement>('.search').value = text;
        CashShop.query('.find').click();
    }

    test('is paged, searched and bought from; a refused line stays in the cart', async () => {
        CashShop.clean();
        list(5, 501, 505, 512, 611, 909, 1116, 1201, 1204, 1701, 1750);
        list(5, 501);
        list(2, 4001);
        stay.receive(ZC.SE_CASHSHOP_OPEN, { cashPoints: 500, tab: 5 });
        CashShop.query('.add').click();
        await takeShot('shop-cash');
        CashShop.query('.last').click();
        expect([textsOf(CashShop, '.page'), CashShop.queryAll('.card').length]).toEqual([['2/2'], 1]);
        search('CARD');
        search('no such thing');
        confirmBoxes();
        drag(CashShop, '.card', '.lines', 500);
        CashShop.query('.buy').click();
        CashShop.query('.buy').click();
        confirmBoxes();
        const item_list = [
            { itemId: 501, amount: 1, tab: 5 },
            { itemId: 4001, amount: 99, tab: 2 },
        ];
        expect(stay.requests).toMatchObject([{ item_list }]);
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 501, cashPoints: 490 });
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 4001, result: 2 });
        expect(textsOf(CashShop, '.points, .total')).toEqual(['490', '990 C']);
        expect(stay.texts).toEqual(['Insuficient cash points or kafra points!']);
    });

    test('the purchase of a whole cart is reported once, with its last line', () => {
        CashShop.clean();
        list(0, 501, 505, 512);
        stay.receive(ZC.SE_CASHSHOP_OPEN3, { cashPoints: 30 });
        for (const button of CashShop.queryAll('.add, .buy')) button.click();
        confirmBoxes();
        const told = [501, 505, 512].map((itemId, at) => {
            stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId, cashPoints: 20 - at * 10 });
            return stay.texts.length;
        });
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 512 });
        expect([told, stay.texts]).toEqual([[0, 0, 1], ['Successfully done buying items from cash shop!']]);
        expect(textsOf(CashShop, '.points, .line, .total')).toEqual(['0', '0 C']);
    });

    test('an order that is refused by one answer can be sent again, once no line can still be bought', () => {
        CashShop.prepare();
        CashShop.clean();
        list(0, 501, 505);
        stay.receive(ZC.SE_CASHSHOP_OPEN3, { cashPoints: 30 });
        for (const button of CashShop.queryAll('.add')) button.click();
        const buy = () => {
            CashShop.query('.buy').click();
            confirmBoxes();
            return stay.sent(CZ.SE_PC_BUY_CASHITEM_LIST).map(({ item_list }) => item_list.length);
        };
        buy();
        onServerTime({ time: 0 }); // the answer to an earlier ping
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 501, result: 2 });
        expect([buy(), stay.sent(CZ.REQUEST_TIME).length]).toEqual([[2], 1]);
        onServerTime({ time: 0 });
        expect(buy()).toEqual([2, 2]);
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 501, result: 2 });
        stay.receive(ZC.SE_PC_BUY_CASHITEM_RESULT, { itemId: 505, cashPoints: 20 });
        expect(buy()).toEqual([2, 2, 1]);
    });

    test("stays shut while the phone's shop takes its packets", () => {
        setMobileShopController({ packet: (...[kind]) => kind === 'open' });
        stay.receive(ZC.SE_CASHSHOP_OPEN3);
        setMobileShopController(undefined);
        expect(CashShop.isShown).toBe(false);
    });
});
