import { type ItemEntry, listOptions } from '../../db/lookups/items/ItemEntry';
import { getUse } from '../../player/belongings/itemRules';
import type { SkillRecord } from '../../player/skills/SkillRecord';

export interface SkillSlotEntry {
    readonly id: number;
    /** The level that was chosen when the skill was put into the slot. */
    readonly level: number;
}

/** The item of a slot: any usable stack with this id, or with `equipment` one particular piece of equipment. */
export interface ItemSlotEntry {
    readonly id: number;
    /** The text of `equipmentSignature`, if the slot uses one particular piece of equipment. */
    readonly equipment?: string;
    /** The piece's index in the bag, which tells two equal pieces apart. */
    readonly indexHint?: number;
}

/** Creates a slot's entry for a skill. Null if the skill can't be cast, because it is passive or not learned. */
export function skillSlotEntry(
    skill: Pick<SkillRecord, 'SKID' | 'type' | 'level' | 'selectedLevel'> | null | undefined,
): SkillSlotEntry | null {
    if (!skill?.SKID || !skill.type || skill.level < 1) return null;
    return { id: skill.SKID, level: Math.min(skill.level, Math.max(1, skill.selectedLevel || skill.level)) };
}

export const itemCount = ({ count }: ItemEntry): number => count ?? 1;

const isUsableItem = (item: ItemEntry): boolean => (item.count ?? 0) > 0 && getUse(item) === 'use';

export const isEquipmentItem = (item: ItemEntry): boolean => getUse(item) === 'equip' && itemCount(item) > 0;

const findUsableItem = (items: readonly ItemEntry[], itemId: number): ItemEntry | null =>
    items.find((item) => item.ITID === itemId && isUsableItem(item)) ?? null;

/** Describes a piece of equipment as a text. Stored slots contain this text, so its form must not change. */
function equipmentSignature(item: ItemEntry): string {
    const { slot } = item;
    return JSON.stringify([
        item.type,
        item.RefiningLevel || 0,
        item.enchantgrade || 0,
        [slot?.card1 || 0, slot?.card2 || 0, slot?.card3 || 0, slot?.card4 || 0],
        listOptions(item).map(({ index, value, param }) => [index, value || 0, param || 0]),
        item.bindOnEquipType || 0,
        item.HireExpireDate || 0,
    ]);
}

/** A text that changes whenever anything about an item changes, except its count. */
export const itemIdentityKey = (item: ItemEntry): string =>
    JSON.stringify([item.index, item.ITID, item.IsIdentified, item.IsDamaged, equipmentSignature(item)]);

/** Creates a slot's entry for an item. Null if the item can't be put into a slot. */
export function itemSlotEntry(item: ItemEntry): ItemSlotEntry | null {
    if (isEquipmentItem(item)) return { id: item.ITID, equipment: equipmentSignature(item), indexHint: item.index };
    return isUsableItem(item) ? { id: item.ITID } : null;
}

/** Finds the item in the bag that a slot uses now. */
export function resolveItemSlot(items: readonly ItemEntry[], slot: ItemSlotEntry | null): ItemEntry | null {
    if (!slot) return null;
    if (!slot.equipment) return findUsableItem(items, slot.id);
    const alike = items.filter(
        (item) => item.ITID === slot.id && isEquipmentItem(item) && equipmentSignature(item) === slot.equipment,
    );
    return alike.find(({ index }) => index === slot.indexHint) ?? alike[0] ?? null;
}
