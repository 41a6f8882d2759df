import { getItemName } from '../../../db/lookups/items/getItemName';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { getResourceName } from '../../../ui/kit/items/itemCells';
import { UIManager } from '../../../ui/window/UIManager';
import { Inventory } from '../../items/Inventory/Inventory';
import { type Choice, ChoiceWindow } from './ChoiceWindow';

const SHORT_NAME = { showItemGrade: false, showItemSlots: false, showItemOptions: false };

function describeItem(key: number): Choice | [] {
    const entry = Inventory.getItemByIndex(key);
    return entry ? { key, icon: getResourceName(entry), label: getItemName(entry, SHORT_NAME) } : [];
}

function describeSkill(key: number): Choice | [] {
    const skill = key > 0 && SkillInfo[key];
    return skill ? { key, icon: skill.Name, label: skill.SkillName } : [];
}

class ItemSelectionWindow extends ChoiceWindow {
    /** Inventory indexes, or skill ids. What is unknown gets no row. */
    setList(keys: readonly number[], areSkills = false): void {
        this.showChoices(keys.flatMap(areSkills ? describeSkill : describeItem), keys[0]);
    }
}

/** Asks for one of the player's items, or for a skill. */
export const ItemSelection = UIManager.addComponent(new ItemSelectionWindow('ItemSelection'));
