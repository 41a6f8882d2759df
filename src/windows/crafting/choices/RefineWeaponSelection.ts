import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { UIManager } from '../../../ui/window/UIManager';
import { type Choice, ChoiceWindow, describeItemId } from './ChoiceWindow';

export type ListedWeapon = Readonly<Required<Pick<ItemEntry, 'index' | 'ITID' | 'RefiningLevel' | 'slot'>>>;

function describeWeapon({ index, ITID, RefiningLevel }: ListedWeapon): Choice {
    const { icon, label } = describeItemId(ITID);
    return { key: index, icon, label: RefiningLevel > 0 ? `+${RefiningLevel} ${label}` : label };
}

class RefineWeaponSelectionWindow extends ChoiceWindow {
    ItemList: readonly ListedWeapon[] = [];

    setList(entries: readonly ListedWeapon[]): void {
        this.ItemList = entries;
        this.showChoices(entries.map(describeWeapon), entries[0]?.index);
    }
}

/** Asks which weapon is to be refined, or which item repaired. */
export const RefineWeaponSelection = UIManager.addComponent(new RefineWeaponSelectionWindow('RefineWeaponSelection'));
