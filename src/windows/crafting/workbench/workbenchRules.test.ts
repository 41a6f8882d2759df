import { beforeEach, expect, test } from 'vitest';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { enchantFunctions as lua } from '../../../db/lua/enchantFunctions';
import { LoadedTables } from '../../../db/state/LoadedTables';
import { ItemTable } from '../../../db/tables/items/ItemTable';
import { ItemList } from '../../../player/belongings/ItemList';
import { character } from '../../../player/status/character';
import { EnchantSelection } from '../Enchant/EnchantSelection';
import { findRefusal } from '../Enchant/enchantRules';
import { GradeOrder } from '../EnchantGrade/GradeOrder';
import { BLESSING_ID, RefineSeries } from '../Refine/RefineSeries';
import type { Holdings } from './Holdings';

const [KNIFE, SOCKETED, ORE, DUST, RUNE, GREAT_RUNE] = [91_201, 91_202, 91_010, 97_621, 94_700, 94_701];
const knife: ItemEntry = { index: 2, ITID: KNIFE, type: 5 };
const setZeny = (zeny: number) => character.update({ zeny });

/** An inventory with the knife, and with the given number of each item. */
function hold(counts: Record<number, number>, entries = [knife]): Holdings {
    const list = new ItemList();
    for (const entry of entries) list.set(entry);
    for (const [id, count] of Object.entries(counts)) list.set({ index: Number(id), ITID: Number(id), type: 3, count });
    return list;
}

beforeEach(() => void setZeny(1000));

const ore = { itemId: ORE, chance: 50, zeny: 100 };
const offer = { itemIndex: 2, blacksmithBlessing: 2, MaterialInfo: [ore] };

// biome-ignore format: a row for each case
test.each([
    ['all is there', 0, {}, 'success_refine_cont_enabled', undefined],
    ['all is there after a failure', 3, {}, 'fail_refine_cont_enabled', undefined],
    ['the fee has risen too far', 0, { MaterialInfo: [{ ...ore, zeny: 1001 }] }, 'success_refine_cont_disabled', 3244],
    ['blessings and zeny lack', 2, { blacksmithBlessing: 3, MaterialInfo: [{ ...ore, zeny: 1001 }] }, 'fail_refine_cont_disabled', 3245],
    ['the ore is withdrawn', 0, { MaterialInfo: [{ ...ore, itemId: DUST }] }, 'success_refine_cont_disabled', 3242],
    ['the blessing is withdrawn', 0, { blacksmithBlessing: 0 }, 'success_refine_cont_disabled', 3242],
])('refining again: %s', (_, result, next, againControl, shortage) => {
    const series = new RefineSeries(hold({ [ORE]: 1, [BLESSING_ID]: 2 }), offer);
    series.pick(ore);
    series.toggleBlessing();
    series.hammer++;
    series.takeResult(result);
    series.renew({ ...offer, ...next });
    expect({ ...series }).toMatchObject({ againControl, shortage });
});

test('what the player lacks can be neither picked nor paid', () => {
    const series = new RefineSeries(hold({ [ORE]: 1, [BLESSING_ID]: 1 }), offer);
    expect([series.pick({ ...ore, itemId: DUST }), series.toggleBlessing()]).toEqual([false, false]);
    expect(series.findObstacle()).toBe('items');
    series.pick(ore);
    setZeny(99);
    expect(series.findObstacle()).toBe('zeny');
});

test('the player can use only as many blessings as there are items for, and a pick resets them', () => {
    const holdings = hold({ [ORE]: 2, [DUST]: 5 });
    const material = { itemId: ORE, amount: 2, price: 1000, breakable: 1 };
    const materialList = [material, { ...material, price: 1001, breakable: 0 }];
    const blessing_info = { id: DUST, amount: 2, max_blessing: 3, bonus: 5 };
    const order = new GradeOrder();
    order.take({ index: 2, success_chance: 40, blessing_info, materialList }, holdings);
    const steps = ['add', 'add', 'add', 'remove', 'remove', 'remove', 'add'] as const;
    const seen = steps.map((step) => {
        order[`${step}Blessing`]();
        return `${order.chance}${order.isBlessed ? '+' : ''}`;
    });
    expect(seen).toEqual(['45+', '50+', '50+', '45+', '40+', '40', '45+']);

    order.pick(0, holdings);
    expect([order.chance, order.isBlessed, order.canStart, order.notices]).toEqual([40, false, true, ['destroyable']]);
    order.check(hold({ [ORE]: 1 }));
    expect([order.canStart, order.notices]).toEqual([false, ['destroyable', 'insufficient']]);
    order.addBlessing();
    expect(order.isBlessed, 'the blessings have left the bag').toBe(false);
    order.check(holdings);
    order.pick(1, holdings);
    expect([order.canStart, order.notices]).toEqual([false, ['non_destroyable', 'insufficient']]);
    order.addBlessing();
    order.markUsed();
    order.take({ index: 2, success_chance: 0, blessing_info, materialList }, holdings);
    expect(order.isBlessed, 'the last try has used the blessing up').toBe(false);
    order.pick(0, holdings);
    expect([order.canStart, order.notices]).toEqual([false, ['cannot_proceed']]);
});

function createGroup() {
    Object.assign(LoadedTables.ItemDBNameTbl, {
        Knife: KNIFE,
        Socketed: SOCKETED,
        Ore: ORE,
        Rune: RUNE,
        Great: GREAT_RUNE,
    });
    Object.assign(ItemTable, { [KNIFE]: { slotCount: '0' }, [SOCKETED]: { slotCount: '4' } });
    delete LoadedTables.EnchantGroups[7];
    const name = (text: string) => new TextEncoder().encode(text);
    for (const target of ['Knife', 'Socketed']) lua.AddEnchantTargetItem(7, name(target));
    lua.SetEnchantReset(7, true, 1, 0);
    for (const slot of [3, 0]) {
        lua.AddEnchantSlotOrder(7, slot);
        lua.AddEnchantRate(7, slot, 0, name('Rune'), 1);
        lua.AddEnchantRequireMaterial(7, slot, name('Ore'), 2);
        lua.AddPerfectEnchantMaterial(7, slot, name('Rune'), name('Nameless'), 1);
        lua.AddUpgradeEnchant(7, slot, name('Rune'), name('Great'), 1000);
    }
    return LoadedTables.EnchantGroups[7];
}

const enchanted = (card1: number, card4: number) => ({ ...knife, slot: { card1, card2: 0, card3: 0, card4 } });

function select(item: ItemEntry): EnchantSelection {
    const selection = new EnchantSelection(7, createGroup());
    selection.select(item);
    return selection;
}

test.each([
    [{ WearState: 2 }, 'Item must be in inventory.'],
    [{ ITID: ORE }, 'Item is not valid for this enchant group.'],
    [{ RefiningLevel: 6 }, 'Refine level too low.'],
    [{ enchantgrade: 0 }, 'Enchant grade too low.'],
    [{ Options: [null, { index: 1, value: 1, param: 0 }] }, 'Random options not allowed.'],
    [{}, undefined],
])('an item with %j: %s', (fields, refusal) => {
    const group = { ...createGroup(), condition: { minRefine: 7, minGrade: 1 }, allowRandomOption: false };
    expect(findRefusal(group, { ...knife, RefiningLevel: 7, enchantgrade: 1, ...fields })).toBe(refusal);
});

test.each([
    ['empty', knife, ['random', 'perfect'], 3, true],
    ['half full', enchanted(0, RUNE), ['random', 'perfect', 'upgrade', 'reset'], 0, true],
    ['full', enchanted(RUNE, GREAT_RUNE), ['upgrade', 'reset'], 0, true],
    ['finished', enchanted(GREAT_RUNE, GREAT_RUNE), ['reset'], undefined, true],
    ['all sockets', { ...enchanted(RUNE, RUNE), ITID: SOCKETED }, [], undefined, false],
])('the actions of an item that is %s', (_, item, available, slot, canStart) => {
    const plan = select(item).plan(hold({ [ORE]: 2 }));
    expect([plan.available, plan.slot, plan.canStart]).toEqual([available, slot, canStart]);
});

test('slot 0 stays chosen for an upgrade, and a material without an item cannot be paid', () => {
    const holdings = hold({ [ORE]: 1 });
    const full = select(enchanted(RUNE, RUNE));
    full.plan(holdings).choices[1].choose?.();
    expect(full.plan(holdings).slot).toBe(0);

    const empty = select(knife);
    expect(empty.plan(holdings).canStart).toBe(false);
    empty.action = 'perfect';
    empty.plan(holdings).choices[0].choose?.();
    expect(empty.plan(holdings)).toMatchObject({ enchantId: RUNE, canStart: false });
    empty.sift([]);
    expect(empty.item).toBeUndefined();
});
