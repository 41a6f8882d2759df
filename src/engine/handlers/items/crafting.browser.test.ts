import { beforeEach, expect, test, vi } from 'vitest';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { KeyState } from '../../../core/input/KeyState';
import { spans } from '../../../core/state/spans';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { Renderer } from '../../../renderer/frame/Renderer';
import { InputBox } from '../../../ui/boxes/InputBox/InputBox';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { LaphineSys } from '../../../windows/crafting/boxes/LaphineSys';
import { LaphineUpg } from '../../../windows/crafting/boxes/LaphineUpg';
import { ItemSelection } from '../../../windows/crafting/choices/ItemSelection';
import { MakeArrowSelection } from '../../../windows/crafting/choices/MakeArrowSelection';
import { MakeItemSelection } from '../../../windows/crafting/choices/MakeItemSelection';
import { RefineWeaponSelection } from '../../../windows/crafting/choices/RefineWeaponSelection';
import { ConvertItems } from '../../../windows/crafting/exchange/ConvertItems';
import { ItemListWindowSelection } from '../../../windows/crafting/exchange/ItemListWindowSelection';
import { MakeModelMessage } from '../../../windows/crafting/exchange/MakeModelMessage';
import { ItemReform } from '../../../windows/crafting/ItemReform/ItemReform';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { ItemCompare } from '../../../windows/items/ItemCompare/ItemCompare';
import { ItemInfo } from '../../../windows/items/ItemInfo/ItemInfo';
import { showItemDetails } from '../../../windows/items/ItemInfo/itemDetails';
import { ItemPreview } from '../../../windows/items/ItemPreview/ItemPreview';
import { MakeReadBook } from '../../../windows/items/MakeReadBook/MakeReadBook';
import { NpcBox } from '../../../windows/npcs/NpcBox';
import { SkillHandlers } from '../skills/SkillHandlers';
import { ItemHandlers } from './ItemHandlers';

const { CZ, ZC } = PACKET;
const stay = useHandlers([ItemHandlers, SkillHandlers]);

const [KNIFE, APPLES, DOWN, CRUMBS, STONES, CARD] = [2, 3, 4, 5, 6, 7];
const cards = (card1 = 0, card2 = 0) => ({ card1, card2, card3: 0, card4: 0 });
const stack = (index: number, ITID: number, count: number, type: number = ItemTypes.ETC): ItemEntry => ({
    index,
    ITID,
    count,
    type,
    IsIdentified: 1,
});
const knife = (index: number, fields: Partial<ItemEntry> = {}): ItemEntry => ({
    index,
    ITID: 1201,
    type: ItemTypes.WEAPON,
    location: 2,
    IsIdentified: 1,
    RefiningLevel: 0,
    slot: cards(),
    ...fields,
});

beforeEach(() => {
    Inventory.append();
    bag.setItems([
        knife(KNIFE, { slot: cards(4001) }),
        stack(APPLES, 512, 5),
        stack(DOWN, 909, 2),
        stack(CRUMBS, 1000, 4),
        stack(STONES, 994, 2),
        stack(CARD, 4001, 1, ItemTypes.CARD),
        ...[23_101, 23_102, 23_103].map((id, place) => stack(20 + place, id, 1, ItemTypes.CASH)),
    ]);
});

const fire = (target: Element, type: string) => target.dispatchEvent(new MouseEvent(type, { bubbles: true }));
const row = (window: GUIComponent, index: number, list = '') => window.query(`${list} .item[data-index="${index}"]`);
const texts = (window: GUIComponent, selector: string) => window.queryAll(selector).map((each) => each.textContent);
const countAt = (index: number) => bag.carried.get(index)?.count;
const pressEscape = () => window.dispatchEvent(new KeyboardEvent('keydown', { keyCode: KeyState.ESCAPE }));

function drop(target: Element, from: string, index: number): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', JSON.stringify({ type: 'item', from, data: bag.carried.get(index) }));
    target.dispatchEvent(new DragEvent('drop', { bubbles: true, dataTransfer }));
}

test("a skill's list answers with the chosen row, and Cancel with -1 unless it is a repair", () => {
    bag.addItem(knife(8, { enchantgrade: 2, Options: [null, { index: 1, value: 1, param: 0 }] }));
    stay.receive(ZC.ITEMIDENTIFY_LIST, { ITIDList: [99, KNIFE, 8] });
    const names = ['Prickly Bread Knife [3]', '[C] Bread Knife [3] [1 Option]'];
    expect(texts(ItemSelection, '.name'), 'all that tells two items apart').toEqual(names);
    fire(row(ItemSelection, KNIFE), 'mousedown');
    fire(row(ItemSelection, KNIFE), 'dblclick');
    stay.receive(ZC.AUTOSPELLLIST, { SKID: [19, 0, 99_999] });
    expect(ItemSelection.queryAll('.item')).toHaveLength(1);
    ItemSelection.query('.cancel').click();
    stay.receive(ZC.MAKINGARROW_LIST, { arrowList: [{ index: 909 }] });
    pressEscape();
    expect(MakeArrowSelection.isShown).toBe(false);
    const listed = { index: 8, ITID: 1201, RefiningLevel: 7, slot: cards(4001) };
    for (const button of ['.cancel', '.ok']) {
        stay.receive(ZC.REPAIRITEMLIST, { itemList: [listed] });
        expect(texts(RefineWeaponSelection, '.name'), "perhaps another player's").toEqual([
            '+7 Prickly Bread Knife [3]',
        ]);
        fire(row(RefineWeaponSelection, 8), 'contextmenu');
        expect(ItemInfo.isShown).toBe(false);
        RefineWeaponSelection.query(button).click();
    }
    stay.receive(ZC.NOTIFY_WEAPONITEMLIST, { itemList: [listed, { ...listed, index: APPLES }] });
    const ownNames = ['+7 [C] Prickly Bread Knife [3] [1 Option]', '+7 Prickly Bread Knife [3]'];
    expect(texts(RefineWeaponSelection, '.name')).toEqual(ownNames);
    fire(row(RefineWeaponSelection, 8), 'contextmenu');
    expect(ItemInfo.queryAll('.optionlist')).toHaveLength(1);
    RefineWeaponSelection.query('.ok').click();
    expect(stay.requests).toMatchObject([
        { index: KNIFE },
        { SKID: -1 },
        { index: 8, itemId: 1201, RefiningLevel: 7, slots: cards(4001) },
        { Index: 8 },
    ]);
});

test('markup in a name makes no element', () => {
    Object.assign(getItemInfo(1750), { identifiedDisplayName: '<img src=x onerror=alert(1)>Arrow' });
    stay.receive(ZC.MAKINGARROW_LIST, { arrowList: [{ index: 1750 }] });
    expect(MakeArrowSelection.queryAll('img')).toEqual([]);
});

test('a card goes into the first free slot, and a repeated answer changes nothing', () => {
    Inventory.onUseCard(CARD);
    stay.receive(ZC.ITEMCOMPOSITION_LIST, { ITIDList: [KNIFE] });
    expect(texts(ItemSelection, '.text')).toEqual(['Set card(Thistleback Card)']);
    ItemSelection.query('.ok').click();
    expect(stay.sent(CZ.REQ_ITEMCOMPOSITION)).toMatchObject([{ cardIndex: CARD, equipIndex: KNIFE }]);
    stay.receive(ZC.ITEMCOMPOSITION_LIST, { ITIDList: [KNIFE] });
    expect(ItemSelection.isShown, 'the card is forgotten').toBe(false);
    for (const _ of [1, 2]) stay.receive(ZC.ACK_ITEMCOMPOSITION, { cardIndex: CARD, equipIndex: KNIFE });
    expect([bag.carried.get(KNIFE)?.slot, countAt(CARD)]).toEqual([cards(4001, 4001), undefined]);
});

test('a card does not go into an item that has taken the place of the chosen one', () => {
    Inventory.onUseCard(CARD);
    stay.receive(ZC.ITEMCOMPOSITION_LIST, { ITIDList: [KNIFE] });
    bag.removeItem(KNIFE, 1);
    bag.addItem(knife(KNIFE, { ITID: 1116 }));
    ItemSelection.query('.ok').click();
    expect([stay.sent(CZ.REQ_ITEMCOMPOSITION), ItemSelection.isShown]).toEqual([[], false]);
});

test('forging takes one stone and three materials at most, and gives back what it does not use', async () => {
    const addMaterials = () => {
        stay.receive(ZC.MAKABLEITEMLIST, { itemList: [{ ITID: 1116, material_ID: [] }] });
        MakeItemSelection.query('.ok').click();
        const strip = MakeItemSelection.query('.materials');
        drop(strip, 'CartItems', CRUMBS);
        for (const index of [APPLES, STONES, STONES, CRUMBS, CRUMBS, CRUMBS]) drop(strip, 'Inventory', index);
        expect([APPLES, STONES, CRUMBS].map(countAt)).toEqual([5, 1, 2]);
    };
    addMaterials();
    await takeShot('forging', MakeItemSelection);
    addMaterials();
    pressEscape();
    addMaterials();
    UIManager.removeComponents({ isWarp: true });
    addMaterials();
    MakeItemSelection.query('.ok').click();
    expect(stay.sent(CZ.REQMAKINGITEM).map(({ itemList }) => itemList.ITID)).toEqual([-1, 1116]);
    expect(stay.sent(CZ.REQMAKINGITEM)[1].itemList.material_ID).toEqual([994, 1000, 1000]);

    stay.receive(ZC.MAKINGITEM_LIST, { idList: [3] });
    expect(MakeItemSelection.isShown).toBe(false);
    stay.receive(ZC.MAKINGITEM_LIST, { makeItem: 3, items: [{ itemId: 1116 }] });
    MakeItemSelection.query('.ok').click();
    expect(stay.sent(CZ.REQ_MAKINGITEM)).toMatchObject([{ mkType: 3, id: 1116 }]);
    expect(countAt(CRUMBS), 'what was forged stays used').toBe(2);
});

test('what a character has added to a forging does not come back for the next one', () => {
    stay.receive(ZC.MAKABLEITEMLIST, { itemList: [{ ITID: 1116, material_ID: [] }] });
    MakeItemSelection.query('.ok').click();
    drop(MakeItemSelection.query('.materials'), 'Inventory', CRUMBS);
    spans.stay.end();
    UIManager.removeComponents();
    expect(bag.carried.entries).toEqual([]);
});

test('an exchange moves no more than there is, and leaves the inventory alone', async () => {
    await setScreen(360, 640);
    stay.receive(ZC.ITEMLISTWIN_OPEN, { Type: 0 });
    const move = (
        index: number,
        amount?: number,
        [from, to]: GUIComponent[] = [ItemListWindowSelection, ConvertItems],
    ) => {
        drop(to.query('.content'), from.name, index);
        if (amount !== undefined) InputBox.onSubmitRequest?.(amount);
    };
    move(KNIFE);
    for (const amount of [0, -3, 2, 99]) move(APPLES, amount);
    move(APPLES, 1, [ConvertItems, ItemListWindowSelection]);
    drop(ConvertItems.query('.content'), 'Inventory', CARD);
    ItemListWindowSelection.query('.ask').click();
    move(DOWN);
    const last = ItemListWindowSelection.queryAll('.item').at(-1)!;
    expect([last.dataset.index, last.querySelector('.count')?.textContent]).toEqual([String(APPLES), '1']);
    await takeShot('exchange');
    ConvertItems.query('.exchange').click();
    MakeModelMessage.query('.ok').dispatchEvent(new MouseEvent('click', { detail: 2 }));
    expect(stay.requests, 'the second tap was meant for the other button').toEqual([]);
    MakeModelMessage.query('.ok').click();
    stay.receive(ZC.ITEMLISTWIN_OPEN, { Type: 0 });
    move(KNIFE);
    ConvertItems.query('.cancel').click();
    const given = [
        { index: KNIFE, count: 1 },
        { index: APPLES, count: 4 },
        { index: DOWN, count: 2 },
    ];
    expect(stay.sent(CZ.ITEMLISTWIN_RES2)).toMatchObject([
        { Action: 1, MaterialList: given },
        { Action: 0, MaterialList: [] },
    ]);
    expect([countAt(APPLES), ItemListWindowSelection.isShown]).toEqual([5, false]);
});

test('on a phone held sideways, the question before an exchange does not cover the button that opens it', async () => {
    await setScreen(844, 390);
    stay.receive(ZC.ITEMLISTWIN_OPEN, { Type: 0 });
    ConvertItems.query('.exchange').click();
    const { bottom } = MakeModelMessage.query('.ui-window').getBoundingClientRect();
    expect(bottom).toBeLessThan(ConvertItems.query('.exchange').getBoundingClientRect().top);
});

test('an item that has taken the place of the chosen one is neither exchanged, nor upgraded, nor reformed', () => {
    const replaceKnife = () => {
        bag.removeItem(KNIFE, 1);
        bag.addItem(knife(KNIFE, { RefiningLevel: 7 }));
    };
    stay.receive(ZC.ITEMLISTWIN_OPEN, { Type: 0 });
    drop(ConvertItems.query('.content'), ItemListWindowSelection.name, KNIFE);
    replaceKnife();
    ConvertItems.query('.exchange').click();
    MakeModelMessage.query('.ok').click();
    stay.receive(ZC.RANDOM_UPGRADE_ITEM_UI_OPEN, { itemId: 23_103 });
    fire(row(LaphineUpg, KNIFE), 'dblclick');
    replaceKnife();
    LaphineUpg.query('.make_enabled').click();
    stay.receive(ZC.OPEN_REFORM_UI, { ITID: 23_101 });
    row(ItemReform, KNIFE).click();
    replaceKnife();
    ItemReform.query('.reform_enabled').click();
    expect(stay.requests).toMatchObject([{ Action: 1, MaterialList: [] }]);
    for (const window of [LaphineUpg, ItemReform]) window.remove();
});

test('a reform needs its materials, borrows the NPC box, and shows its result later', async () => {
    const slot = { ...cards(), card4: 4710 };
    bag.addItem(knife(8, { enchantgrade: 2, slot, Options: [null, { index: 1, value: 1, param: 0 }] }));
    stay.receive(ZC.OPEN_REFORM_UI, { ITID: 23_101 });
    const names = ['Prickly Bread Knife [3]', '[C] Bread Knife [3] [1 Option] (Rune of Wit)'];
    expect(texts(ItemReform, '.name'), 'all that tells two items apart').toEqual(names);
    expect(Inventory.onUseItem(APPLES)).toBe(false);
    row(ItemReform, 8).click();
    fire(row(ItemReform, KNIFE), 'contextmenu');
    expect(texts(ItemReform, '.result_item_text, .count'), 'its details are open').toEqual([
        '+1 Carving Knife [2]',
        '5 / 1',
        '2 / 2',
    ]);
    ItemInfo.hide();
    await takeShot('reform', ItemReform);
    ItemReform.query('.reform_enabled').click();
    bag.removeItem(DOWN, 1);
    expect(ItemReform.query('.reform_enabled').hidden).toBe(true);

    NpcBox.append();
    const usualBox = NpcBox._host?.getBoundingClientRect();
    NpcBox.remove();
    fire(ItemReform.query('.information_details'), 'pointerenter');
    expect(NpcBox.query('.content').textContent).toContain('Cards are lost.');
    stay.receive(ZC.ITEM_REFORM_ACK, { index: KNIFE, result: 1 });
    expect(ItemReform.isShown).toBe(true);
    ItemReform.query('.reform_enabled').click();
    stay.receive(ZC.ITEM_REFORM_ACK, { index: KNIFE, result: 0 });
    expect([ItemReform, NpcBox, ItemInfo].filter((each) => each.isShown)).toEqual([]);
    NpcBox.append();
    expect(NpcBox._host?.getBoundingClientRect()).toEqual(usualBox);
    stay.pass(3001);
    expect(ItemInfo.uid).toBe(1201);
    const order = { ITID: 23_101, index: KNIFE };
    expect(stay.requests).toMatchObject([order, order, expect.any(CZ.CLOSE_REFORM_UI)]);

    // The details are still open when the next item of that kind is made.
    stay.receive(ZC.OPEN_REFORM_UI, { ITID: 23_101 });
    row(ItemReform, KNIFE).click();
    ItemReform.query('.reform_enabled').click();
    stay.receive(ZC.ITEM_REFORM_ACK, { index: KNIFE, result: 0 });
    stay.pass(3001);
    expect(ItemInfo.isShown).toBe(true);
});

test('a synthesis takes each stack once, from the inventory only', async () => {
    stay.receive(ZC.RANDOM_COMBINE_ITEM_UI_OPEN, { itemId: 23_102 });
    const candidate = (index: number) => row(LaphineSys, index, '.available_mat_list');
    fire(candidate(DOWN), 'dblclick');
    expect(texts(LaphineSys, '.info_msg')).toEqual(['It takes 3 of these.']);
    fire(candidate(APPLES), 'contextmenu');
    LaphineSys.query('.submit_button_enabled').click();
    expect(texts(LaphineSys, '.mat_count_submitted'), 'its details are open').toEqual(['1']);
    fire(candidate(APPLES), 'dblclick');
    drop(LaphineSys.query('.left'), 'Storage', DOWN);
    expect(texts(LaphineSys, '.mat_count_submitted, .available_mat_list .count')).toEqual(['1', '3', '2']);
    drop(LaphineSys.query('.left'), 'Inventory', DOWN);
    await takeShot('synthesis', LaphineSys);
    LaphineSys.query('.make_enabled').click();
    fire(row(LaphineSys, APPLES, '.submitted_mat_list'), 'dblclick');
    expect([candidate(APPLES).className, LaphineSys.query('.make_enabled').hidden]).toEqual(['item', true]);
    stay.receive(ZC.RANDOM_COMBINE_ITEM_UI_OPEN, { itemId: 23_102 });
    expect(LaphineSys.submittedItems).toEqual([]);
    pressEscape();
    expect(stay.requests).toMatchObject([
        {
            itemId: 23_102,
            items: [
                { index: APPLES, count: 2 },
                { index: DOWN, count: 3 },
            ],
        },
    ]);
});

test('an upgrade takes one item, and is asked for once', async () => {
    bag.setItems([knife(10, { RefiningLevel: 10 }), knife(11, { RefiningLevel: 9 })]);
    stay.receive(ZC.RANDOM_UPGRADE_ITEM_UI_OPEN, { itemId: 23_103 });
    expect(texts(LaphineUpg, '.name')).toEqual(['Prickly Bread Knife [3]', '+9 Bread Knife [3]']);
    for (const index of [KNIFE, 11]) fire(row(LaphineUpg, index), 'dblclick');
    drop(LaphineUpg.query('.available_mat_list'), 'LaphineUpg', 11);
    expect(texts(LaphineUpg, '.info_msg')).toEqual(['This item carries a card.']);
    fire(row(LaphineUpg, KNIFE, '.submitted_mat_list'), 'dblclick');
    fire(row(LaphineUpg, 11), 'dblclick');
    expect(texts(LaphineUpg, '.info_msg')).toEqual(['']);
    fire(row(LaphineUpg, 11, '.submitted_mat_list'), 'dblclick');
    fire(row(LaphineUpg, KNIFE), 'dblclick');
    row(LaphineUpg, 11).click();
    await takeShot('upgrade', LaphineUpg);
    LaphineUpg.query('.make_enabled').click();
    stay.receive(ZC.ACK_RANDOM_UPGRADE_ITEM, { result: 1 });
    expect([LaphineUpg.query('.make_enabled').hidden, LaphineUpg.submittedIndex]).toEqual([true, KNIFE]);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
        for (const _press of [1, 2]) LaphineUpg.query('.make_enabled').click();
        vi.advanceTimersByTime(60_000);
    } finally {
        vi.useRealTimers();
    }
    expect(LaphineUpg.query('.make_enabled').hidden, 'without an answer it can be pressed again').toBe(false);
    LaphineUpg.query('.make_enabled').click();
    stay.receive(ZC.ACK_RANDOM_UPGRADE_ITEM, { result: 0 });
    const order = { item_index: KNIFE };
    expect(stay.requests).toMatchObject([order, order, order, expect.any(CZ.RANDOM_UPGRADE_ITEM_UI_CLOSE)]);
});

test('the details of worn equipment stay beside those of the item, and close with them', async () => {
    Equipment.append();
    const Options = [null, ...[1, 2].map((index) => ({ index, value: 1, param: 0 }))];
    bag.setItems([knife(12, { ITID: 1204, WearState: 2, Options })]);
    showItemDetails(knife(KNIFE), { compare: true });
    expect(texts(ItemCompare, '.title')).toEqual(['Carving Knife [2] Rare']);
    const box = (window: GUIComponent) => window._host?.getBoundingClientRect() ?? new DOMRect();
    ItemInfo.ui?.css({ left: 600, top: 50 });
    await expect.poll(() => [box(ItemCompare).right, box(ItemCompare).top]).toEqual([600, 50]);
    await setScreen(360, 640);
    await expect.poll(() => box(ItemCompare).top).toBe(box(ItemInfo).bottom);
    await takeShot('compare');
    pressEscape();
    expect([ItemCompare.isShown, ItemCompare.uid]).toEqual([false, -1]);
    const arrows = { ...stack(30, 1750, 9, ItemTypes.AMMO), location: EquipLocations.AMMO };
    bag.setItems([arrows, { ...arrows, index: 31 }]);
    bag.equip(arrows, EquipLocations.AMMO);
    const isCompared = [30, 31].map((index) => {
        showItemDetails(bag.carried.get(index)!, { compare: true });
        return ItemCompare.isShown;
    });
    expect(isCompared, 'arrows in use, and others').toEqual([false, true]);
});

test('a hat is tried on, turned and taken off', async () => {
    showItemDetails({ ITID: 2208, IsIdentified: 1, location: 256 + 512 });
    ItemInfo.query('.btn_mounting').click();
    Renderer.render();
    const { entity } = ItemPreview.figure;
    const look = () => [entity.accessory2, entity.accessory3, entity.direction];
    ItemPreview.query('.rot_right').click();
    await expect.poll(look).toEqual([9001, 9001, 3]);
    await takeShot('preview');
    ItemPreview.query('.reset').click();
    await expect.poll(look).toEqual([0, 0, 4]);
    ItemInfo.query('.btn_mounting').click();
    expect(ItemPreview.isShown).toBe(false);
});

test('a book is paged, and read aloud from its own bookmark by one voice', async () => {
    showItemDetails({ ITID: 11_001, IsIdentified: 1, type: ItemTypes.ETC });
    await expect.poll(() => ItemInfo.queryAll('.book_open')).toHaveLength(1);
    ItemInfo.query('.book_open').click();
    await takeShot('book', MakeReadBook);
    for (const button of ['.previous', '.next', '.next', '.highlighter']) MakeReadBook.query(button).click();
    expect(texts(MakeReadBook, '.counter')).toEqual(['(2/2)']);

    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    try {
        for (const _ of [1, 2]) MakeReadBook.startBook('%ffffff\n<b>One</b>\nTwo\nThree', { ITID: 11_002 });
        expect(MakeReadBook.query('.page').textContent).toContain('<b>One</b>');
        for (const _ of [1, 2]) MakeReadBook.highlighter();
        expect(MakeReadBook.isShown).toBe(false);
        vi.advanceTimersByTime(15_000);
        MakeReadBook.openBook();
        vi.advanceTimersByTime(15_000);
    } finally {
        vi.useRealTimers();
    }
    expect(stay.texts.filter((text) => text.trim())).toEqual(['<b>One</b>', 'Two']);
});
