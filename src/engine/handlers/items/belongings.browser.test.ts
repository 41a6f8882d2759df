import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { useHandlers } from '../../../../tools/testing/useHandlers';
import { centerOf, input, setScreen, takeShot } from '../../../../tools/testing/useSampleGame';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { onNameReply } from '../../../db/lookups/characterNames';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { itemRequests } from '../../../player/belongings/itemRequests';
import { DOUBLE_TAP } from '../../../ui/kit/onSinglePress';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { UIManager } from '../../../ui/window/UIManager';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { Storage } from '../../../windows/items/Storage/Storage';
import { SwitchEquip } from '../../../windows/items/SwitchEquip/SwitchEquip';
import { ItemHandlers } from './ItemHandlers';
import { StorageHandlers } from './StorageHandlers';

const { CZ, ZC } = PACKET;
const { HEAD_TOP, COSTUME_HEAD_TOP, WEAPON, SHIELD, AMMO } = EquipLocations;
const stay = useHandlers([ItemHandlers, StorageHandlers]);

const item = (index: number, ITID: number, type: number, more: Partial<ItemEntry> = {}): ItemEntry => ({
    index,
    ITID,
    type,
    IsIdentified: 1,
    ...more,
});
const draughts = () => item(2, 501, ItemTypes.HEALING, { count: 5 });
const knife = (index = 3, more = {}) => item(index, 1201, ItemTypes.WEAPON, { location: WEAPON, ...more });
const hat = (index = 4, location: number = HEAD_TOP) => item(index, 2208, ItemTypes.ARMOR, { location });
const arrows = () => item(5, 1750, ItemTypes.AMMO, { count: 30, WearState: AMMO, location: AMMO });

const list = (invType: number, ...entries: ItemEntry[]) =>
    stay.receive(ZC.SPLIT_SEND_ITEMLIST_NORMAL, { invType, ItemInfo: entries as never });
const carry = (...entries: ItemEntry[]) => list(0, ...entries);
const wear = (index: number, wearLocation: number, viewid = 0) =>
    stay.receive(ZC.ACK_WEAR_EQUIP_V5, { index, wearLocation, viewid, result: true });
const takeOff = (index: number, wearLocation: number) =>
    stay.receive(ZC.ACK_TAKEOFF_EQUIP_V5, { index, wearLocation, result: true });

const indexes = (window: GUIComponent, within = '') =>
    window.queryAll(`${within} .item[data-index]`).map(({ dataset }) => Number(dataset.index));
const fire = (element: Element, type: string) => element.dispatchEvent(new MouseEvent(type, { bubbles: true }));
const showTab = (name: string) => fire(Inventory.query(`.tabs .${name}`), 'mousedown');
const getCount = () => Inventory.query('.expand').textContent.match(/\d+ \/ \d+/)?.[0];

function drop(target: Element, from: string, data: ItemEntry): void {
    const dataTransfer = new DataTransfer();
    dataTransfer.setData('Text', JSON.stringify({ type: 'item', from, data }));
    target.dispatchEvent(new DragEvent('drop', { bubbles: true, composed: true, cancelable: true, dataTransfer }));
}

function openAt(date: number): void {
    UIManager.removeComponents();
    PACKETVER.value = date;
    for (const window of [Inventory, Equipment]) {
        window.selectUIVersion();
        window.append();
        window.show();
    }
    showTab('item');
}

let asked: string[];
beforeEach(() => {
    asked = [];
    const note = (name: string) => (index: number) => void asked.push(`${name} ${index}`);
    Object.assign(Inventory, { onUseItem: note('use'), onUseCard: note('card') });
    vi.spyOn(itemRequests, 'equip').mockImplementation(note('wear'));
    vi.spyOn(itemRequests, 'unequip').mockImplementation(note('off'));
    Object.assign(SwitchEquip, { onAddSwitchEquip: note('register'), onRemoveSwitchEquip: note('unregister') });
    openAt(20_250_716);
});
afterEach(() => void vi.restoreAllMocks());

test.each([
    [20_111_206, 'InventoryV0', 'EquipmentV1'],
    [20_101_123, 'InventoryV0', 'EquipmentV0'],
    [20_170_207, 'InventoryV1', 'EquipmentV2'],
    [20_181_218, 'InventoryV2', 'EquipmentV3'],
    [20_220_831, 'InventoryV3', 'EquipmentV4'],
])('at client date %d, %s and %s show the items of one list', async (date, inventory, equipment) => {
    await setScreen(800, 600);
    openAt(date);
    carry(draughts(), knife(3, { WearState: WEAPON | SHIELD }), { ...hat(), WearState: HEAD_TOP }, arrows());
    expect([Inventory.name, Equipment.name]).toEqual([inventory, equipment]);
    expect(bag.carried.entries.map(({ index }) => index)).toEqual([2, 5]);
    expect([indexes(Inventory), indexes(Equipment)]).toEqual([[2], [4, 3, 3]]);
    expect(Inventory.query('.ncnt').textContent).toMatch(/^4/);
    await takeShot(`belongings-${date}`);
});

describe('the inventory', () => {
    test.each([
        ['a draught', draughts(), ['use 2']],
        ['a card', item(2, 4001, ItemTypes.CARD), ['card 2']],
        ['arrows', arrows(), ['wear 5']],
        ['a damaged knife', knife(3, { IsDamaged: 2 }), []],
        ['an unknown knife', knife(3, { IsIdentified: 0 }), []],
        ['what is used later', item(2, 501, ItemTypes.DELAYCONSUME), []],
    ])('uses %s only when the function in `useGuard` allows it', (_, entry, expected) => {
        let goOn = () => {};
        Inventory.useGuard = (_entry, use) => {
            goOn = use;
        };
        onTestFinished(() => void Object.assign(Inventory, { useGuard: undefined }));
        Inventory.useItem(entry);
        expect(asked).toEqual([]);
        goOn();
        expect(asked).toEqual(expected);
    });

    test('changes the number of pieces when the player uses an item, but not when somebody else does', () => {
        const counts: number[] = [];
        carry(draughts());
        onTestFinished(
            bag.carried.onChange((change) => {
                if (change.kind !== 'cleared') counts.push(change.kind === 'removed' ? 0 : (change.entry.count ?? 1));
            }),
        );
        const own = Number(stay.player.GID);
        for (const [AID, count] of [
            [77, 1],
            [own, 4],
            [own, 0],
        ]) {
            stay.receive(ZC.USE_ITEM_ACK2, { index: 2, id: 501, AID, count, result: 1 });
        }
        expect([counts, indexes(Inventory)]).toEqual([[4, 0], []]);
    });

    test.each([2, 5])(
        'when an item is used up, the rest of %i quick taps uses none that takes its place',
        async (taps) => {
            carry(draughts(), item(3, 512, ItemTypes.HEALING, { count: 3 }));
            const place = centerOf(Inventory.query('.item[data-index="2"]'));
            await input.tap(place);
            bag.updateItem(2, 0);
            for (let tap = 2; tap <= taps; tap++) await input.tap(place);
            expect(asked).toEqual([]);
            await new Promise((resolve) => setTimeout(resolve, DOUBLE_TAP.ms));
            await userEvent.dblClick(Inventory.query('.item[data-index="3"]'));
            expect(asked).toEqual(['use 3']);
        },
    );

    test('marks new items until the next time it is closed, but not equipment that was taken off', () => {
        carry(knife(3, { WearState: WEAPON }));
        takeOff(3, WEAPON);
        bag.addItem(draughts());
        Inventory.query('.close').click();
        Inventory.toggle();
        expect(bag.newItems).toEqual([2]);
        Inventory.toggle();
        expect(bag.newItems).toEqual([]);
    });

    test('makes a favourite of its own items only', () => {
        carry(draughts());
        for (const from of ['Storage', 'Inventory']) drop(Inventory.query('.fav'), from, draughts());
        expect(stay.requests).toMatchObject([{ item_index: 2, favorite: 0 }]);
        stay.receive(ZC.ITEM_FAVORITE, { index: 2, favorite: 0 });
        stay.receive(ZC.ITEM_PICKUP_ACK8, { index: 9, ITID: 501, count: 1, IsIdentified: 1, favorite: 1 });
        expect(indexes(Inventory)).toEqual([]);
        showTab('fav');
        Inventory.query('.deallock_off button').click();
        expect([indexes(Inventory), Boolean(Inventory.frame.record.npcsalelock)]).toEqual([[2, 9], true]);
        expect(Inventory.query('.lockoverlay').hidden).toBe(false);
    });

    test('can be enlarged only with an item for that, and the question tells the old and the new size', () => {
        const prompt = vi.spyOn(UIManager, 'showPromptBox');
        Inventory.query('.item_expansion').click();
        expect([stay.requests, stay.texts.length]).toEqual([[], 1]);
        carry(item(2, 25_792, ItemTypes.ETC));
        stay.receive(ZC.EXTEND_BODYITEM_SIZE, { type: 20 });
        for (const _press of [1, 2]) Inventory.query('.item_expansion').click();
        expect(stay.sent(CZ.REQ_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE)).toHaveLength(1);
        stay.receive(ZC.ACK_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE, { itemId: 25_792 });
        expect(prompt.mock.calls[0][0]).toMatch(/120 .* 130/);
        prompt.mock.results[0].value.query('.btn').click();
        stay.receive(ZC.ACK_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE, { itemId: 25_792 });
        expect([stay.sent(CZ.REQ_EXTEND_BODYITEM_SIZE).length, prompt.mock.calls.length]).toEqual([1, 1]);
    });
});

describe('equipment', () => {
    test('a costume is shown in place of a hat, and the number of items stays the same', () => {
        carry(hat(), hat(6, COSTUME_HEAD_TOP));
        wear(6, COSTUME_HEAD_TOP, 7);
        wear(4, HEAD_TOP, 9001);
        expect([stay.player.view.worn.accessory2, getCount()]).toEqual([7, '2 / 100']);
        takeOff(6, COSTUME_HEAD_TOP);
        expect([stay.player.view.worn.accessory2, getCount()]).toEqual([9001, '2 / 100']);
        wear(99, HEAD_TOP, 5);
        expect(stay.player.view.worn.accessory2).toBe(9001);
    });

    test('worn arrows and a rented mount stay in the inventory, and are counted only once', async () => {
        carry(arrows(), item(7, 62_017, ItemTypes.ARMOR, { location: HEAD_TOP }));
        stay.receive(ZC.EQUIP_ARROW, { index: 5 });
        wear(7, HEAD_TOP);
        await Promise.resolve();
        expect([indexes(Equipment, '.ammo'), getCount()]).toEqual([[5], '2 / 100']);
        Inventory.useItem(bag.carried.entries[1]);
        expect(asked).toEqual(['off 7']);
        takeOff(5, AMMO);
        takeOff(7, HEAD_TOP);
        expect(bag.carried.entries.map(({ count }) => count ?? 1)).toEqual([30, 1]);
    });

    test('takes no damaged items from the inventory, and nothing from elsewhere', () => {
        for (const target of [Equipment.query('.weapon'), SwitchEquip.query('.swap_weapon')]) {
            drop(target, 'Storage', knife());
            drop(target, 'Inventory', knife(8, { IsDamaged: 2 }));
            drop(target, 'Inventory', draughts());
            drop(target, 'Inventory', knife());
        }
        expect(asked).toEqual(['wear 3', 'register 3']);
    });

    test("a maker's name comes late, and as text", () => {
        carry(knife(3, { WearState: WEAPON, slot: { card1: 255, card2: 0, card3: 4321, card4: 0 } }));
        onNameReply({ GID: 4321, CName: '<b>Ash</b>' });
        expect(Equipment.query('.weapon .itemName').textContent).toContain('<b>Ash</b>');
    });

    test('"Off" gives up a mount at once, but a cart only after a question', () => {
        const pressOff = (look: object) => {
            Object.assign(stay.player, look);
            Equipment.query('.removeOption').click();
            return stay.sent(CZ.REQ_CARTOFF).length;
        };
        expect([pressOff({ hasCart: false }), pressOff({ hasCart: true })]).toEqual([1, 1]);
        document.querySelector('#WinPrompt')?.shadowRoot?.querySelector<HTMLElement>('.btn')?.click();
        expect(stay.sent(CZ.REQ_CARTOFF)).toHaveLength(2);
    });

    test('a tick box changes only with the answer of the server', () => {
        const box = Equipment.query('.show_costume');
        Equipment.onConfigUpdate = (config, value) => void asked.push(`${config}=${value}`);
        box.click();
        expect([asked, box.ariaChecked]).toEqual([['5=1'], 'true']);
        Equipment.setCostumeConfig(1);
        expect(box.ariaChecked).toBe('false');
    });

    test('the second set shows its own items, else those that are worn, and a second swap has to wait', async () => {
        carry(knife(3, { WearState: WEAPON }), knife(8), knife(9));
        showTab('equip');
        Equipment.query('.switch_equip').click();
        for (const index of [8, 9]) stay.receive(ZC.REQ_WEAR_SWITCHEQUIP_ADD_RESULT, { index });
        await expect.poll(() => [indexes(SwitchEquip), bag.secondSet.entries.length]).toEqual([[9], 1]);
        await takeShot('second-set');
        stay.receive(ZC.REQ_WEAR_SWITCHEQUIP_REMOVE_RESULT, { index: 9 });
        await expect.poll(() => SwitchEquip.queryAll('.item.grey')[0]?.dataset.index).toBe('3');
        SwitchEquip.RequestSwitch();
        SwitchEquip.RequestSwitch();
        expect(stay.sent(CZ.REQ_FULLSWITCH)).toHaveLength(1);

        for (const page of ['title', 'damageskin']) Equipment.query(`[href="#${page}"]`).click();
        expect(SwitchEquip.isShown).toBe(false);
        await takeShot('damage-page');
        Equipment.query('[href="#general"]').click();
        expect(SwitchEquip.isShown).toBe(true);
        expect(indexes(SwitchEquip)).toEqual([3]);
    });

    test('a sold item leaves the second set, and the next item with its index is not registered', () => {
        carry(hat(4), knife(8));
        for (const index of [4, 8]) stay.receive(ZC.REQ_WEAR_SWITCHEQUIP_ADD_RESULT, { index });
        stay.receive(ZC.DELETE_ITEM_FROM_BODY, { Index: 4, Count: 1 });
        bag.addItem(hat(4));
        expect(bag.secondSet.entries.map(({ index }) => index)).toEqual([8]);
    });

    test('a weapon for both hands is drawn in one', () => {
        carry(knife(3, { location: WEAPON | SHIELD }));
        wear(3, WEAPON | SHIELD, 1201);
        expect([stay.player.view.worn.shield, indexes(Equipment)]).toEqual([0, [3, 3]]);
    });

    test('windows that are taken out of the page lose nothing', () => {
        carry(draughts(), knife(3, { WearState: WEAPON }));
        UIManager.removeComponents();
        stay.receive(ZC.DELETE_ITEM_FROM_BODY, { Index: 2, Count: 2 });
        for (const window of [Inventory, Equipment]) window.append();
        expect([Inventory.query('.count').textContent, indexes(Equipment)]).toEqual(['3', [3]]);
    });
});

describe('the storage', () => {
    test('shows the lists of an opening with its counts', () => {
        stay.receive(ZC.STORE_NORMAL_ITEMLIST4, { ItemInfo: [draughts()] as never });
        stay.receive(ZC.STORE_NORMAL_ITEMLIST, { itemInfo: [{ ...draughts(), index: 3 }] as never });
        expect(Storage.isShown).toBe(false);
        for (const curCount of [2, 2]) stay.receive(ZC.NOTIFY_STOREITEM_COUNTINFO, { curCount, maxCount: 600 });
        expect(indexes(Storage)).toEqual([2, 3]);
    });

    test('shows a list of equipment that no list of stacks comes before', () => {
        stay.receive(ZC.SPLIT_SEND_ITEMLIST_EQUIP2, { invType: 2, ItemInfo: [draughts()] as never });
        stay.receive(ZC.NOTIFY_STOREITEM_COUNTINFO, { curCount: 1, maxCount: 600 });
        expect([Storage.isShown, indexes(Storage)]).toEqual([true, [2]]);
    });

    test('opened by a split list has its name and shows grades, and 0 pieces are not moved', () => {
        stay.receive(ZC.SPLIT_SEND_ITEMLIST_SET, { invType: 2, name: 'Cellar' });
        list(2);
        stay.receive(ZC.ADD_ITEM_TO_STORE4, { index: 1, count: 1, ITID: 501, IsIdentified: 1, grade: 4 });
        expect(Storage.query('.titlebar .text').textContent).toBe('Cellar');
        expect(Storage.query('.item .name').textContent).toContain('[A]');
        for (const count of [0, 1]) itemRequests.move('Storage', 'Inventory', 1, count);
        expect(stay.requests).toMatchObject([{ index: 1, count: 1 }]);
    });

    test('gives several items to quick taps in one place', async () => {
        const move = vi.spyOn(itemRequests, 'move').mockImplementation((_from, _to, index) => {
            stay.receive(ZC.DELETE_ITEM_FROM_STORE, { index, count: 1 });
        });
        list(2, ...[501, 502, 503].map((ITID, i) => item(i + 1, ITID, ItemTypes.HEALING, { count: 1 })));
        const place = centerOf(Storage.query('.item[data-index="1"]'));
        for (let tap = 1; tap <= 5; tap++) await input.tap(place);
        expect(move.mock.calls.map(([, , index]) => index)).toEqual([1, 2]);
    });

    test('that the player has closed is not opened again by late packets', () => {
        list(2, draughts());
        Storage.onClosePressed();
        stay.receive(ZC.ADD_ITEM_TO_STORE4, { index: 3, count: 1, ITID: 501, IsIdentified: 1 });
        stay.receive(ZC.NOTIFY_STOREITEM_COUNTINFO, { curCount: 2, maxCount: 600 });
        expect(Storage.isShown).toBe(false);
        stay.receive(ZC.CLOSE_STORE);
        list(3, draughts());
        expect([Storage.isShown, indexes(Storage)]).toEqual([true, [2]]);
    });
});

test('no answer throws, with zeros or with unknown ids', () => expect(stay.findThrowingHandlers()).toEqual([]));
