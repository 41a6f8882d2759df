import { type ItemEntry, listOptions } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { getBasefromItemID, getItemIdfromBase } from '../../../db/lookups/items/itemRecipes';
import type { EnchantCost, EnchantGroup, ItemReference, UpgradeEnchant } from '../../../db/state/itemRecords';
import { character } from '../../../player/status/character';
import { countHeld, type Holdings } from '../workbench/Holdings';

/** What the player can do in the enchant window, in the order of its tabs. */
export const ENCHANT_ACTIONS = ['random', 'perfect', 'upgrade', 'reset'] as const;
export type EnchantAction = (typeof ENCHANT_ACTIONS)[number];

/** An enchant slot is the card slot of the same position. */
export const SLOT_FIELDS = ['card1', 'card2', 'card3', 'card4'] as const;

interface Upgradable {
    readonly slot: number;
    readonly upgrade: UpgradeEnchant;
}

/** The id of an item; 0 when no item has the name. */
export const resolveId = ({ id, base }: ItemReference): number => id || getItemIdfromBase(base) || 0;

export const getGrade = (item: ItemEntry & { readonly grade?: number }): number => item.enchantgrade || item.grade || 0;

/** The item id of what is in a slot, or 0. */
export const getEnchant = (item: ItemEntry, slot: number): number => item.slot?.[SLOT_FIELDS[slot]] ?? 0;

/** The number of slots for cards. They come before the other slots. */
export const countSockets = ({ ITID }: ItemEntry): number =>
    Number.parseInt(String(getItemInfo(ITID).slotCount), 10) || 0;

/** The reason why an enchant group doesn't accept an item, as a text for the status line. */
export function findRefusal(group: EnchantGroup | null, item: ItemEntry | null | undefined): string | undefined {
    if (!group) return 'Enchant data missing for this group.';
    if (!item) return 'Invalid item.';
    if (item.WearState) return 'Item must be in inventory.';
    const isTarget = group.targetItems.some((target) => resolveId(target) === item.ITID);
    if (!isTarget) return 'Item is not valid for this enchant group.';
    if ((item.RefiningLevel ?? 0) < group.condition.minRefine) return 'Refine level too low.';
    if (getGrade(item) < group.condition.minGrade) return 'Enchant grade too low.';
    if (!group.allowRandomOption && listOptions(item).length > 0) return 'Random options not allowed.';
    return undefined;
}

/** The slots of an item that take enchants, in the order in which they are filled. */
export function listEnchantSlots({ slotOrder }: EnchantGroup, item: ItemEntry): number[] {
    const order = slotOrder.length > 0 ? slotOrder : [...SLOT_FIELDS.keys()];
    return order.filter((slot) => slot >= countSockets(item) && slot < SLOT_FIELDS.length);
}

export const findFreeSlot = (group: EnchantGroup, item: ItemEntry): number | undefined =>
    listEnchantSlots(group, item).find((slot) => !getEnchant(item, slot));

export function listUpgradable(group: EnchantGroup, item: ItemEntry): Upgradable[] {
    return listEnchantSlots(group, item).flatMap((slot) => {
        const enchantId = getEnchant(item, slot);
        const name = enchantId ? getBasefromItemID(enchantId) : null;
        const upgrade = name === null ? undefined : group.slots[slot]?.upgrade[name];
        return upgrade ? [{ slot, upgrade }] : [];
    });
}

export function listAvailableActions(group: EnchantGroup, item: ItemEntry): EnchantAction[] {
    const { random = {}, perfect = {} } = group.slots[findFreeSlot(group, item) ?? -1] ?? {};
    const isAvailable = {
        random: Object.keys(random).length > 0,
        perfect: Object.keys(perfect).length > 0,
        upgrade: listUpgradable(group, item).length > 0,
        reset: group.reset.enabled && listEnchantSlots(group, item).some((slot) => getEnchant(item, slot)),
    };
    return ENCHANT_ACTIONS.filter((action) => isAvailable[action]);
}

export function isAffordable({ zeny, materials }: EnchantCost, holdings: Holdings): boolean {
    if (zeny > 0 && character.figures.zeny < zeny) return false;
    return materials.every((material) => material.count <= countHeld(holdings, resolveId(material)));
}

/** Changes the enchants of an item after a successful request. */
export function applyEnchant(item: ItemEntry, slots: readonly number[], enchantId: number): void {
    const changes = Object.fromEntries(slots.map((slot) => [SLOT_FIELDS[slot], enchantId]));
    item.slot = { card1: 0, card2: 0, card3: 0, card4: 0, ...item.slot, ...changes };
}
