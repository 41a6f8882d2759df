import { describe, expect, test, vi } from 'vitest';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { bag } from './bag';
import { findPlainest } from './findPlainest';
import { HeldItem, isStillIn } from './HeldItem';
import { listDropObstacles } from './listDropObstacles';
import { findNextPlace } from './stackRoute';

const HAT = 256;
const MOUNT = 62_017;
const item = (index: number, ITID: number, type: number, more: Partial<ItemEntry> = {}): ItemEntry => ({
    index,
    ITID,
    type,
    ...more,
});
const knife = (more?: Partial<ItemEntry>) => item(3, 1201, ItemTypes.WEAPON, more);

describe('an item that a window holds', () => {
    const cases: { name: string; act: () => void; outcome: string }[] = [
        { name: 'leaves the bag', act: () => bag.removeItem(3, 1), outcome: 'gone' },
        { name: 'is put on', act: () => bag.equip(bag.find(3) ?? knife(), 2), outcome: 'gone' },
        { name: 'is refined', act: () => bag.change(3, { RefiningLevel: 5 }), outcome: '+5' },
        { name: 'comes again with a new list', act: () => bag.setItems([knife({ RefiningLevel: 4 })]), outcome: '+4' },
        {
            name: 'has gone while another item got its index',
            act: () => bag.setItems([{ ...knife(), ITID: 1116 }]),
            outcome: 'gone',
        },
        {
            name: 'stays while another item is added',
            act: () => bag.addItem(item(4, 1116, ItemTypes.WEAPON)),
            outcome: '',
        },
        { name: 'belongs to a character who leaves the game', act: () => spans.account.end(), outcome: 'gone' },
    ];
    test.each(cases)('that $name', ({ act, outcome }) => {
        spans.stay.end();
        bag.setItems([knife()]);
        let heard = '';
        const held = new HeldItem(bag.carried, bag.carried.entries[0], {
            onChange: ({ RefiningLevel }) => {
                heard = `+${RefiningLevel}`;
            },
            onGone: () => {
                heard = 'gone';
            },
        });
        act();
        expect([heard, held.entry !== undefined]).toEqual([outcome, outcome !== 'gone']);
        held.release();
    });
});

test('a stack is still found when it has become smaller, but not when another item has its index', () => {
    spans.stay.end();
    const dragged = item(9, 501, ItemTypes.HEALING, { count: 3 });
    const found = [3, 2, 0].map((count) => {
        bag.setItems([{ ...dragged, count: 3 }]);
        bag.updateItem(9, count);
        if (count === 0) bag.addItem(item(9, 512, ItemTypes.HEALING, { count: 3 }));
        return isStillIn(bag.carried, dragged);
    });
    expect(found).toEqual([true, true, false]);
});

test.each<{ name: string; spared: Partial<ItemEntry>; paid: Partial<ItemEntry>; isInSecondSet?: boolean }>([
    {
        name: 'is refined, if the other is only bound',
        spared: { RefiningLevel: 9 },
        paid: { slot: { card1: 0, card2: 0, card3: 0, card4: 1 } },
    },
    {
        name: 'is refined, if the other was only found with an option',
        spared: { RefiningLevel: 9 },
        paid: { Options: [undefined, { index: 1, value: 5, param: 0 }] },
    },
    { name: 'belongs to the second set', spared: { location: 2 }, paid: { RefiningLevel: 1 }, isInSecondSet: true },
])('a payment spares the knife that $name', ({ spared, paid, isInSecondSet }) => {
    spans.stay.end();
    bag.setItems([knife(spared), { ...knife(paid), index: 4 }]);
    if (isInSecondSet) bag.register(bag.carried.entries[0]);
    expect(findPlainest(1201)?.index).toBe(4);
});

test('a worn item disappears only when it is removed, not when its count changes', () => {
    spans.stay.end();
    bag.setItems([knife({ WearState: 2 })]);
    bag.updateItem(3, 1);
    bag.removeItem(3, 0);
    expect(bag.find(3)?.equipped).toBe(2);
    bag.removeItem(3, 1);
    expect(bag.find(3)).toBeUndefined();
});

test('an item that is taken off does not count as new, and a rented mount is carried and worn at once', () => {
    spans.stay.end();
    const onArrival = vi.fn();
    const stop = bag.onArrival(onArrival);
    bag.setItems([knife({ WearState: 2 }), item(5, MOUNT, ItemTypes.ARMOR, { WearState: HAT, location: HAT })]);
    expect([bag.carried.entries.map(({ index }) => index), bag.count]).toEqual([[5], 1]);
    bag.unEquip(3);
    bag.unEquip(5);
    bag.addItem(item(9, 501, ItemTypes.HEALING, { count: 3 }));
    stop();
    expect([bag.listAll().length, bag.newItems, onArrival.mock.calls.length]).toEqual([3, [9], 1]);
});

test.each([
    { from: 'Inventory', open: ['CartItems', 'Storage'], to: 'Storage' },
    { from: 'Storage', open: ['CartItems', 'Inventory'], to: 'Inventory' },
    { from: 'CartItems', open: ['Inventory', 'Storage'], to: 'Storage' },
    { from: 'CartItems', open: ['CartItems', 'Inventory'], to: 'Inventory' },
    { from: 'Storage', open: ['Storage'], to: undefined },
] as const)('a whole stack goes from $from to $to, with $open open', ({ from, open, to }) => {
    expect(findNextPlace(from, (place) => open.some((name) => name === place))).toBe(to);
});

test('with the inventory locked nothing can be dropped, and the lock is named before the open equipment', () => {
    const list = () => listDropObstacles({ isEquipmentShown: true }).map(({ reason }) => reason);
    bag.locks = { itemlock: true };
    const locked = list();
    bag.locks = {};
    const equipment = expect.stringContaining('Equipment window');
    expect([locked, list()]).toEqual([[expect.stringContaining('locked'), equipment], [equipment]]);
});
