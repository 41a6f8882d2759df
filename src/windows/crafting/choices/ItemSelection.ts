import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { getResourceName } from '../../../db/lookups/items/itemInfo';
import { SkillInfo } from '../../../db/tables/skills/SkillInfo';
import { bag } from '../../../player/belongings/bag';
import { isStillIn } from '../../../player/belongings/HeldItem';
import { UIManager } from '../../../ui/window/UIManager';
import { CANCELLED, type Choice, ChoiceWindow } from './ChoiceWindow';

function describeItem(key: number): Choice | [] {
    const entry = bag.carried.get(key);
    if (!entry) return [];
    return { key, icon: getResourceName(entry), label: getItemName(entry, { showAllCards: true }), item: entry };
}

function describeSkill(key: number): Choice | [] {
    const skill = key > 0 && SkillInfo[key];
    return skill ? { key, icon: skill.Name, label: skill.SkillName } : [];
}

class ItemSelectionWindow extends ChoiceWindow {
    /** The entries that the rows show. They are kept to notice when an inventory index has passed to another item. */
    private offered: readonly ItemEntry[] = [];

    /** Fills the list from inventory indexes or skill ids. Unknown ones get no row. */
    setList(keys: readonly number[], areSkills = false): void {
        this.offered = areSkills ? [] : keys.flatMap((key) => bag.carried.get(key) ?? []);
        this.showChoices(keys.flatMap(areSkills ? describeSkill : describeItem), keys[0]);
    }

    override selectIndex(): void {
        const chosen = this.offered.find(({ index }) => index === this.index);
        if (chosen && !isStillIn(bag.carried, chosen)) this.index = CANCELLED;
        super.selectIndex();
    }
}

/** Asks for one of the player's items, or for a skill. */
export const ItemSelection = UIManager.addComponent(new ItemSelectionWindow('ItemSelection'));
