/*
 * Runs the item windows in a real browser with sample data, and checks what they show and what
 * they ask for. The tests fill the `cart` and `storage` lists, act on the windows by pointer,
 * touch, keys or made-up events, and then read the text in the shadow roots. `itemRequests.move`
 * is replaced before each test, so a move ends as a line in `requests` and the lists stay as they
 * were. That array is shared by the helpers and the tests, and its order is part of what is
 * checked.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { centerOf, input, setScreen, takeShot, useSampleGame } from '../../../tools/testing/useSampleGame';
import { PACKETVER } from '../../core/state/PACKETVER';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../db/lookups/items/itemInfo';
import { DBState } from '../../db/state/DBState';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { cart } from '../../player/belongings/cart';
import { itemRequests } from '../../player/belongings/itemRequests';
import { storage } from '../../player/belongings/storage';
import { Camera } from '../../renderer/camera/Camera';
import { Renderer } from '../../renderer/frame/Renderer';
import { InputBox } from '../../ui/boxes/InputBox/InputBox';
import { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { Figure } from '../kit/Figure';
import { CardIllustration } from './CardIllustration/CardIllustration';
import { CartItems } from './CartItems/CartItems';
import { ItemInfo } from './ItemInfo/ItemInfo';
import { showItemDetails, toggleItemDetails } from './ItemInfo/itemDetails';
import { routeInventoryItemStack } from './inventoryTransfer';
import { Storage } from './Storage/Storage';

useSampleGame({ sprites: true });

const cards = (card1 = 0, card2 = 0, card3 = 0, card4 = 0) => ({ card1, card2, card3, card4 });
/**
 * `more` is spread last, so a test can override the defaults, even `IsIdentified`.
 */
const item = (index: number, ITID: number, type: number, more: Partial<ItemEntry> = {}): ItemEntry => ({
    index,
    ITID,
    type,
    IsIdentified: 1,
    ...more,
});
const draughts = (index = 2) => item(index, 501, ItemTypes.HEALING, { count: 5 });
const apple = () => item(3, 512, ItemTypes.HEALING, { count: 1 });
const knife = (more?: Partial<ItemEntry>) => item(4, 1204, ItemTypes.WEAPON, more);
/**
 * The empty first place is deliberate: a label must say "[1 Option]" for this list of two, so it
 * has to count filled places and not the length.
 */
const oneOption = [null, { index: 1, value: 5, param: 0 }];

/**
 * A missing root gives an empty list, just like a root without matches. An expected `[]` therefore
 * doesn't prove that the window was there.
 */
const texts = (root: ParentNode | null | undefined, selector: string) =>
    [...(root?.querySelectorAll(selector) ?? [])].map(({ textContent }) => textContent);
const cell = (window: GUIComponent, index: number) => window.query(`.item[data-index="${index}"]`);
/**
 * Gives undefined once the host element has left the document, which is how a test sees that a
 * sub-window is closed.
 */
const subWindow = (id: number) => document.getElementById(`StorageFilter_${id}`)?.shadowRoot;
/**
 * A cleared canvas holds zero in each byte, so one non-zero byte is enough to show that something
 * was drawn.
 */
const isPainted = (canvas: HTMLCanvasElement) =>
    canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data.some(Boolean);

function rightClick(element: Element, altKey = false): void {
    element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, button: 2, altKey }));
}

/**
 * Sends a drop without a drag before it, so that the text can be something that no window would
 * ever have put there.
 */
function drop(target: Element, text: string): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', text);
    target.dispatchEvent(new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }));
}

async function hover(element: Element): Promise<void> {
    const { x, y } = centerOf(element);
    await input.mouse('mouseMoved', x, y);
}

async function dragByFinger(from: Element, to: Element): Promise<void> {
    await input.touch('touchStart', centerOf(from));
    // The touch has to become a drag first. A finger that moved on before that would not carry the
    // item.
    await expect.poll(() => window._OBJ_DRAG_).toBeDefined();
    await input.touch('touchMove', centerOf(to));
    await input.touch('touchEnd');
}

let requests: string[];

beforeEach(() => {
    requests = [];
    // Chosen again for each test, since one test below selects the version for other dates.
    Storage.selectUIVersion();
    const asked = vi.spyOn(itemRequests, 'move').mockImplementation((from, to, index, count) => {
        requests.push(`${count} of ${index} from ${from} to ${to}`);
    });
    // Goes into the same list as the moves, so a test can also see that closing asked for nothing
    // else.
    Storage.onClosePressed = () => requests.push('close');
    // The record outlives a test that resizes, folds or hides the cart, so it is put back here.
    // The cart at x 20 and the storage at x 500 stand side by side, which leaves both ends of a
    // drag within reach.
    Object.assign(CartItems.frame.record, { x: 20, y: 20, width: 7, height: 4, show: true, reduce: false });
    Object.assign(Storage.frame.record, { x: 500, y: 20 });
    // Vitest runs the function that `beforeEach` returns after the test.
    return () => asked.mockRestore();
});

describe('the cart', () => {
    test('lists what is not worn, and labels it', async () => {
        CartItems.append();
        const arrows = item(6, 1750, ItemTypes.AMMO, { count: 300, WearState: 0x8000 });
        const worn = item(5, 1201, ItemTypes.WEAPON, { WearState: 2 });
        cart.setItems([draughts(), knife({ Options: oneOption, enchantgrade: 2 }), worn, arrows]);
        // The same index joins the stack that is there: 5 + 5 gives the count of 10 below. The
        // knife has no count and shows as 1, the worn weapon is left out, and the arrows are
        // listed in spite of their `WearState`.
        cart.add(draughts());
        cart.setLoad({ count: 12, countLimit: 100, weight: 12_345, weightLimit: 80_000 });
        expect(texts(CartItems.getRoot(), '.count')).toEqual(['10', '1', '300']);
        // Weights are shown as a tenth of the stored number: 12,345 becomes 1234.5 and 80,000
        // becomes 8000.
        expect(texts(CartItems.getRoot(), '.footer > span')).toEqual(['Num: 12/100', 'Weight: 1234.5/8000']);

        const label = CartItems.query('.overlay');
        await hover(cell(CartItems, 4));
        expect(label.textContent).toBe('[C] Carving Knife [2] [1 Option]: 1 Quantity');
        await hover(cell(CartItems, 2));
        // The pointer stays where it is, so the label has to follow the list by itself: 10 - 3
        // leaves 7. Taking those 7 as well removes the cell, and the label must go with it.
        cart.items.take(2, 3);
        expect(label.textContent).toBe('Berry Draught: 7 ea');
        await takeShot('cart', CartItems);
        cart.items.take(2, 7);
        expect(label.checkVisibility()).toBe(false);
    });

    test('keeps its place and its size, also when it is folded and hidden', async () => {
        CartItems.append();
        // Each stack gets its own index, from 0 to 39, as equal ones would be joined into a single
        // cell.
        cart.setItems(Array.from({ length: 40 }, (_, index) => draughts(index)));
        expect(CartItems.query('.hide').hidden).toBe(true);
        const grip = centerOf(CartItems.query('.extend'));
        await input.mouse('mousePressed', grip.x, grip.y);
        // This is far beyond the largest size. The window stops at 9 by 6 cells, which is the size
        // stored below.
        await input.mouse('mouseMoved', 900, 600);
        await input.mouse('mouseReleased', 900, 600);
        expect(CartItems.query('.hide').hidden).toBe(false);
        await takeShot('cart-resized', CartItems);
        CartItems.ui?.css({ left: 90, top: 70 });
        CartItems.query('.mini').click();
        CartItems.query('.close').click();
        CartItems.remove();
        const stored = JSON.parse(localStorage.getItem('CartItems') ?? '');
        expect(stored).toMatchObject({ x: 90, y: 70, width: 9, height: 6, show: false, reduce: true });

        // The cart comes back hidden and folded, as it was stored. It has to be shown and unfolded
        // before its full size of 343 by 242 can be measured.
        CartItems.append();
        CartItems.onShortCut({ cmd: 'TOGGLE' });
        CartItems.query('.mini').click();
        expect(CartItems._host?.getBoundingClientRect()).toMatchObject({ x: 90, y: 70, width: 343, height: 242 });
    });
});

describe('moves', () => {
    // Runs after the outer `beforeEach`, which has already set the places of both windows. Index 3
    // is in both lists, so a request is told apart by its places and not by its index.
    beforeEach(() => {
        CartItems.append();
        Storage.append();
        cart.setItems([draughts(), apple()]);
        Storage.setItems([draughts(7), apple()]);
    });

    test.each([
        { by: 'mouse', drag: (from: Element, to: Element) => userEvent.dragAndDrop(from, to) },
        { by: 'finger', drag: dragByFinger },
    ])('go both ways by $by, and ask for the amount of a stack', async ({ drag }) => {
        // A single apple moves without a question. The stack of 5 opens the input box with the
        // whole count filled in, and the typed 2 must replace that 5 instead of being added to it.
        await drag(cell(CartItems, 3), Storage.query('.content'));
        await drag(cell(Storage, 7), CartItems.query('.content'));
        expect(InputBox.query<HTMLInputElement>('input').value).toBe('5');
        await userEvent.keyboard('2{Enter}');
        expect(requests).toEqual(['1 of 3 from CartItems to Storage', '2 of 7 from Storage to CartItems']);
        expect(window._OBJ_DRAG_).toBeUndefined();
    });

    test('take whole stacks with Alt, but only to a window that is shown', () => {
        rightClick(cell(CartItems, 2), true);
        rightClick(cell(Storage, 7), true);
        // With the cart hidden, the storage has nowhere to send the stack, so the third click must
        // add no request.
        CartItems.hide();
        rightClick(cell(Storage, 7), true);
        expect(requests).toEqual(['5 of 2 from CartItems to Storage', '5 of 7 from Storage to CartItems']);
    });

    // In order: broken JSON, a drop on the window it came from, a name that plain objects inherit,
    // a wrong type, no item, and an index that is not a number. `toString` matters because a plain
    // lookup in the drop rules would find a function under that name.
    test.each([
        '{',
        JSON.stringify({ type: 'item', from: 'Storage', data: apple() }),
        JSON.stringify({ type: 'item', from: 'toString', data: apple() }),
        JSON.stringify({ type: 'skill', from: 'Inventory', data: apple() }),
        JSON.stringify({ type: 'item', from: 'Inventory' }),
        JSON.stringify({ type: 'item', from: 'Inventory', data: { ...apple(), index: 'x' } }),
    ])('ignore %s', (text) => {
        // Silences errors logged during the drop. The spy is removed before the check, so a
        // failure there is reported as usual.
        const log = vi.spyOn(console, 'error').mockImplementation(() => {});
        drop(Storage.query('.content'), text);
        log.mockRestore();
        expect(requests).toEqual([]);
    });
});

describe('the storage', () => {
    const names = () => texts(Storage.getRoot(), '.name');

    test('lists by tab and order, and once for each index', async () => {
        Storage.setItems([draughts(), knife(), apple()]);
        Storage.append();
        // A second list adds to the first: the draughts stay, and the apple with index 3 is still
        // listed once.
        Storage.setItems([apple()]);
        // This value counts in the UPGRADE order, where it puts the apple ahead of the draughts.
        Storage.setItemInfo(3, 600);
        expect(names()).toEqual(['Berry Draught', 'Apple']);
        await userEvent.selectOptions(Storage.query('select'), 'UPGRADE');
        expect(names()).toEqual(['Apple', 'Berry Draught']);
        await userEvent.selectOptions(Storage.query('select'), 'BASE');
        await userEvent.click(Storage.query('.tabs .arms'));
        expect(names()).toEqual(['Carving Knife [2]']);
        await userEvent.click(Storage.query('.tabs .item'));
        await userEvent.keyboard('{Escape}');
        expect(requests).toEqual(['close']);
    });

    test('updates its sub-windows, and closes them when it closes', async () => {
        Storage.append();
        Storage.setItems([draughts(), knife(), apple()]);
        const button = Storage.query('.filter-use');
        await userEvent.click(button);
        await userEvent.type(Storage.query('#storage-search-input'), 'RR{Enter}');
        // The changes come after both sub-windows are open, so these have to follow the list. The
        // draughts go 5 + 5 - 4 = 6, the apple drops to 0 and disappears, and the new arrows match
        // "RR" in the search but are not in the use filter.
        storage.add(draughts());
        storage.add(item(9, 1750, ItemTypes.AMMO, { count: 20 }));
        storage.take(2, 4);
        storage.take(3, 1);
        expect(texts(subWindow(0), '.item')).toEqual(['6Berry Draught']);
        expect(texts(subWindow(99), '.item')).toEqual(['6Berry Draught', '20Reed Arrow']);
        expect(button.classList.contains('active')).toBe(true);
        await takeShot('storage');
        Storage.remove();
        expect([subWindow(0), subWindow(99), button.classList.contains('active')]).toEqual([
            undefined,
            undefined,
            false,
        ]);
    });

    test("shows a maker's name as text, and finds no markup", async () => {
        // The 7 in the item's third card field leads to this name.
        DBState.CNameTable[7] = '<img src=x>';
        Storage.append();
        Storage.setItems([item(1, 501, ItemTypes.HEALING, { slot: cards(255, 0, 7, 0) })]);
        expect(names()[0]).toContain('<img src=x>');
        // A search for "font" would find the item if the search ran over the markup of its name
        // and not over its text.
        await userEvent.type(Storage.query('#storage-search-input'), 'font{Enter}');
        expect(texts(subWindow(99), '.item')).toEqual([]);
    });

    // The two dates lie on either side of 20181219, after which the storage has its filters. The
    // date must be set before `selectUIVersion`, and that must come before `append`.
    test.each([20_180_620, 20_250_716])('of %i fits a phone, and leaves with the other windows', async (date) => {
        PACKETVER.value = date;
        Storage.selectUIVersion();
        await setScreen(640, 360);
        Storage.append();
        Storage.setItems(Array.from({ length: 30 }, (_, index) => draughts(index)));
        await takeShot(`storage-${date}`);
        expect(Storage.queryAll('.filters').length).toBe(date > 20_181_219 ? 1 : 0);
        expect(Storage.query('.extend').getBoundingClientRect().bottom).toBeLessThanOrEqual(360);
        UIManager.removeComponents();
        expect(Storage.isShown).toBe(false);
    });
});

describe('the details', () => {
    test("lead from an item to its card and the card's picture, and close with the item's next click", async () => {
        const carded = knife({ slot: cards(4001), Options: oneOption, HireExpireDate: 2e9, enchantgrade: 4 });
        toggleItemDetails(carded);
        expect(ItemInfo.query('.title').textContent).toBe('[A] Prickly Carving Knife [2]');
        // The pattern checks the form of the date and not its digits.
        expect(ItemInfo.query('.description-inner').textContent).toMatch(/^Yours until \d\d\/\d\d \d\d:\d\d\.Kept/);
        await takeShot('item-info', ItemInfo);
        rightClick(ItemInfo.query('.cardlist .icon'));
        expect(ItemInfo.query('.cardlist').hidden).toBe(true);
        await userEvent.click(ItemInfo.query('.view'));
        expect(CardIllustration.query('.text').textContent).toBe('Thistleback Card');
        await takeShot('item-card');
        // The window has moved on to the card by now, yet the same item still closes it. What
        // counts is the item that opened the details, not what they show at the moment.
        toggleItemDetails(carded);
        expect(ItemInfo.isShown).toBe(false);
        toggleItemDetails(carded);
        // The same kind with another index is another item, so the open window changes to it
        // instead of closing.
        toggleItemDetails({ ...carded, index: carded.index + 1, enchantgrade: 1 });
        expect(ItemInfo.query('.title').textContent, 'another item of that kind').toMatch(/^\[D\]/);
    });

    test('close on a phone with the window in which the item was pressed', () => {
        const isLeftOpen = (isPhone: boolean, ...origins: (GUIComponent | undefined)[]) => {
            vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: isPhone } as MediaQueryList);
            Storage.show();
            // Each origin opens the details again, and the last one decides. After `Storage,
            // undefined` the details no longer belong to the storage, so hiding it leaves them
            // open.
            for (const from of origins) showItemDetails(apple(), { from });
            Storage.hide();
            return ItemInfo.isShown;
        };
        expect(isLeftOpen(true, Storage)).toBe(false);
        expect(isLeftOpen(true, Storage, undefined), 'opened again from the chat').toBe(true);
        expect(isLeftOpen(false, Storage), 'on a desktop').toBe(true);
    });

    test('keep a description as text, and list restrictions only while they are open', async () => {
        // Changes the very object that the window reads later, so this has to come before
        // `showItemDetails`.
        Object.assign(getItemInfo(2208), {
            identifiedDescriptionName: '<b>^ff0000Red</b>',
            moveInfo: { NPCSale: true, Auction: true, Drop: true },
        });
        showItemDetails({ ITID: 2208, IsIdentified: true, location: 256 });
        expect(ItemInfo.query('.description-inner').textContent).toBe('<b>Red</b>Restrictions');
        await hover(ItemInfo.query('.moveinfo-label'));
        // The lines don't follow the order of the fields above, and `Auction` adds none.
        expect(texts(document, '#moveinfo-tooltip')).toEqual(['Cannot be dropped\nCannot be sold to a trader']);
        await takeShot('item-restrictions');
        await userEvent.keyboard('{Escape}');
        expect(texts(document, '#moveinfo-tooltip')).toEqual([]);
    });

    test("give a book's icons to no other item, and stop them on removal", async () => {
        const book = { ITID: 11_001, IsIdentified: true, type: ItemTypes.ETC };
        const stop = vi.spyOn(Renderer, 'stop');
        // Nothing is awaited between the three calls, so icons of the first opening may still be
        // loading at the last. Two canvases, not four, show that late ones were dropped.
        showItemDetails(book);
        showItemDetails(apple());
        showItemDetails(book);
        await expect.poll(() => ItemInfo.queryAll<HTMLCanvasElement>('.book_read').some(isPainted)).toBe(true);
        expect(ItemInfo.queryAll('canvas')).toHaveLength(2);
        await takeShot('item-book', ItemInfo);
        ItemInfo.remove();
        expect(stop).toHaveBeenCalled();
        expect(ItemInfo.queryAll('canvas')).toEqual([]);
    });
});

test('a stack is offered to the shown windows by their priority, until one takes it', () => {
    // Name, priority, and whether it takes the stack. The lowest comes first, so going by the
    // order of the map would fail. The hidden one has the highest priority and would be asked
    // first if it were not skipped.
    const receivers = [
        ['low', 100, true],
        ['takes', 300, true],
        ['refuses', 400, false],
        ['hidden', 500, true],
    ] as const;
    const windows = receivers.map(([name, inventoryTransferPriority, takes]) => {
        // `push` returns the new length, which is above 0, so this notes the call and then answers
        // with `takes`.
        const receiveInventoryItemStack = () => requests.push(name) > 0 && takes;
        return Object.assign(new GUIComponent(name), { inventoryTransferPriority, receiveInventoryItemStack });
    });
    for (const window of windows) window.append();
    windows[3].ui?.hide();
    expect(routeInventoryItemStack(apple(), new Map(windows.map((window) => [window.name, window])))).toBe(true);
    expect(requests).toEqual(['refuses', 'takes']);
    for (const window of windows) window.remove();
});

test('a figure is drawn without turning the camera', async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 60, height: 140 });
    const figure = new Figure();
    // Must differ from the direction 4 that drawing uses, or a camera that was not put back would
    // go unnoticed.
    Camera.direction = 3;
    const draw = () => {
        figure.setLook({ job: 0, sex: 1, head: 1 });
        figure.draw(canvas, 30, 130);
        return [isPainted(canvas), Camera.direction];
    };
    // Sprites load in their own time, so the figure is drawn again until pixels appear. Repeating
    // the same look changes nothing.
    await expect.poll(draw).toEqual([true, 3]);
});
