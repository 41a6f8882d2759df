import { Session } from '../../core/state/Session';
import { bag } from '../../player/belongings/bag';
import { itemRequests } from '../../player/belongings/itemRequests';
import { isMountItem } from '../../player/belongings/itemRules';
import { cooldowns } from '../../player/skills/cooldowns';
import { SkillTargets } from '../../player/skills/SkillRecord';
import { findSkill, findSkillBook } from '../../player/skills/skillBooks';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { SkillTargetSelection } from '../../windows/skills/SkillTargetSelection/SkillTargetSelection';
import { Hud } from '../hud/Hud';
import {
    type ItemSlotEntry,
    isEquipmentItem,
    resolveItemSlot,
    type SkillSlotEntry,
    skillSlotEntry,
} from './slotEntries';
import { openItemPicker, openSkillPicker } from './slotPickers';
import type { SlotKind } from './TouchSlotModel';
import { TouchSlots } from './TouchSlots';

function castSkill({ id, level }: SkillSlotEntry): void {
    const skill = findSkill(id);
    if (!skill || !skillSlotEntry(skill)) {
        Hud.message('This skill is unavailable. Hold the slot to change it.');
    } else if (cooldowns.getRemainingMs(id) === 0) {
        SkillTargetSelection.hide();
        findSkillBook(id).useSkillID(id, Math.min(level, skill.level));
        // If the player had already chosen a target by touch, the skill doesn't wait for one.
        if (!(skill.type & SkillTargets.TARGET) || !SkillTargetSelection.isShown) return;
        SkillTargetSelection.whileShown.add(Hud.message('Tap a target or ground tile to cast.'));
    }
}

function useItem(slot: ItemSlotEntry): void {
    const entry = resolveItemSlot(bag.listAll(), slot);
    if (!entry) Hud.message('This item is not in your inventory. Hold the slot to change it.');
    else if (!isEquipmentItem(entry)) Inventory.useItem(entry);
    else if (!entry.IsIdentified) Hud.message('Identify this equipment before equipping it.');
    else if (entry.IsDamaged) Hud.message('Repair this equipment before equipping it.');
    else if (isMountItem(entry)) Inventory.useItem(entry);
    else if (entry.equipped) Hud.message('Already equipped. Tap another equipment shortcut to switch.');
    else itemRequests.equip(entry.index, entry.location ?? 0);
}

/** Uses the skill or item in a slot. If the slot is empty, the player chooses one for it. */
export function useTouchSlot(kind: SlotKind, index: number): void {
    if (!Session.Playing || Hud.isBusy()) return;
    const { skills, items } = TouchSlots.model;
    const [skill, item] = [skills[index], items[index]];
    if (kind === 'skills' && skill) castSkill(skill);
    else if (kind === 'skills') openSkillPicker(index);
    else if (item) useItem(item);
    else openItemPicker(index);
}
