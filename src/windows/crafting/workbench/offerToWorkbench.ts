import { PACKETVER } from '../../../core/state/PACKETVER';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { Enchant } from '../Enchant/Enchant';
import { EnchantGrade } from '../EnchantGrade/EnchantGrade';
import { Refine } from '../Refine/Refine';

const GRADING_BY_USE_DATE = 20_200_916;
const WORKED_TYPES: readonly number[] = [ItemTypes.WEAPON, ItemTypes.ARMOR, ItemTypes.SHADOWGEAR];

/** Equipment that is used while one of these windows is open goes there instead of onto the body. True if it did. */
export function offerToWorkbench(entry: ItemEntry): boolean {
    if (!WORKED_TYPES.includes(entry.type)) return false;
    if (Refine.isRefineOpen()) Refine.onRequestItemRefine(entry);
    else if (PACKETVER.value >= GRADING_BY_USE_DATE && EnchantGrade.isEnchantGradeOpen()) {
        EnchantGrade.onRequestItemEnchantGrade(entry);
    } else if (PACKETVER.value >= Enchant.firstDate && Enchant.isEnchantOpen()) Enchant.onRequestItemEnchant(entry);
    else return false;
    return true;
}
