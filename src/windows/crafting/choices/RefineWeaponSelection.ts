import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { UIManager } from '../../../ui/window/UIManager';
import { type Choice, ChoiceWindow, describeItemId } from './ChoiceWindow';

export type ListedWeapon = Readonly<Required<Pick<ItemEntry, 'index' | 'ITID' | 'RefiningLevel' | 'slot'>>>;

/** The list leaves out the grade and the options. Of the player's own weapons, the inventory tells them. */
function describeWeapon(listed: ListedWeapon, isOwn: boolean): Choice {
    const { index, ITID } = listed;
    const held = isOwn ? bag.find(index) : undefined;
    const item = held?.ITID === ITID ? { ...held, ...listed } : undefined;
    const label = getItemName({ ...(item ?? listed), IsIdentified: true }, { showAllCards: true });
    return { key: index, icon: describeItemId(ITID).icon, label, item };
}

class RefineWeaponSelectionWindow extends ChoiceWindow {
    ItemList: readonly ListedWeapon[] = [];

    /** Fills the list with the player's own weapons, or with items that may be somebody else's. */
    setList(entries: readonly ListedWeapon[], areOwn: boolean): void {
        this.ItemList = entries;
        this.showChoices(
            entries.map((entry) => describeWeapon(entry, areOwn)),
            entries[0]?.index,
        );
    }
}

/** Asks which weapon is to be refined, or which item repaired. */
export const RefineWeaponSelection = UIManager.addComponent(new RefineWeaponSelectionWindow('RefineWeaponSelection'));
