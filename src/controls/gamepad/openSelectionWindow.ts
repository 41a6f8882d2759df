import { getItemName } from '../../db/lookups/items/getItemName';
import { countOf } from '../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { bag } from '../../player/belongings/bag';
import { findSkill } from '../../player/skills/skillBooks';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { type AssignedHotkey, JoystickSelectionUI } from './JoystickSelectionUI/JoystickSelectionUI';

/** Items that can't be used from the hotkey bar. */
const UNUSABLE: ReadonlySet<number> = new Set([
    ItemTypes.UNKNOWN,
    ItemTypes.ETC,
    ItemTypes.CARD,
    ItemTypes.PETEGG,
    ItemTypes.PETARMOR,
]);

function describeSkill(skillId: number): AssignedHotkey | undefined {
    const skill = findSkill(skillId);
    if (!skill) return undefined;
    const { SKID, selectedLevel, level } = skill;
    return { isSkill: true, ID: SKID, value: selectedLevel || level, name: SkillInfo[SKID]?.SkillName ?? '' };
}

function describeItem(slot: HTMLElement, index: number): AssignedHotkey | undefined {
    // Only the inventory window uses the bag's indexes; other windows number their items differently.
    const item = slot.getRootNode() === Inventory.getUI()?.getRoot() ? bag.carried.get(index) : undefined;
    if (!item || UNUSABLE.has(item.type)) return undefined;
    const name = getItemName(item, { plainText: true });
    return { isSkill: false, ID: item.ITID, value: countOf(item), name };
}

/** Lets the player put a slot's skill or item on the hotkey bar. False when it can't be put there. */
export function openSelectionWindow(slot: HTMLElement): boolean {
    const index = Number.parseInt(slot.dataset.index ?? '', 10);
    const hotkey = slot.closest('.skill') ? describeSkill(index) : describeItem(slot, index);
    if (hotkey) JoystickSelectionUI.showSelection(hotkey);
    return hotkey !== undefined;
}
