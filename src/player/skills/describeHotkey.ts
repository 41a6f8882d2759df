import { getItemName } from '../../db/lookups/items/getItemName';
import { countOf } from '../../db/lookups/items/ItemEntry';
import { getResourceName } from '../../db/lookups/items/itemInfo';
import { GEAR_TYPES } from '../../db/tables/items/ItemTypes';
import { SkillInfo } from '../../db/tables/skills/SkillInfo';
import { bag } from '../belongings/bag';
import type { Hotkey } from './Hotkey';

export interface HotkeyLook {
    /** The icon's name in the folder of item pictures. */
    readonly icon: string;
    readonly amount: number;
    /** The text to show. It is made anew each time, because the name of an item's maker may arrive late. */
    getName(): string;
}

/** The look of a slot. Undefined for an unknown skill, and for an item that the player doesn't have. */
export function describeHotkey({ isSkill, ID, count }: Hotkey): HotkeyLook | undefined {
    if (isSkill) {
        const info = SkillInfo[ID];
        return info && { icon: info.Name, amount: count, getName: () => info.SkillName };
    }
    const item = bag.carried.findById(ID);
    if (!item) return undefined;
    const amount = GEAR_TYPES.includes(item.type) ? 1 : countOf(item);
    const getName = () => getItemName(item, { plainText: true });
    return { icon: getResourceName(item), amount, getName };
}
