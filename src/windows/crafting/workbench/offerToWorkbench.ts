import { hasFeature } from '../../../core/state/features';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { GEAR_TYPES } from '../../../db/tables/items/ItemTypes';
import { Enchant } from '../Enchant/Enchant';
import { EnchantGrade } from '../EnchantGrade/EnchantGrade';
import { Refine } from '../Refine/Refine';

/** Equipment that is used while one of these windows is open goes there instead of onto the body. True if it did. */
export function offerToWorkbench(entry: ItemEntry): boolean {
    if (!GEAR_TYPES.includes(entry.type)) return false;
    if (Refine.isRefineOpen()) Refine.onRequestItemRefine(entry);
    else if (hasFeature('gradingByUse') && EnchantGrade.isEnchantGradeOpen()) {
        EnchantGrade.onRequestItemEnchantGrade(entry);
    } else if (hasFeature('enchanting') && Enchant.isEnchantOpen()) Enchant.onRequestItemEnchant(entry);
    else return false;
    return true;
}
