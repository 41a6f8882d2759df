import { hasFeature } from '../../../core/state/features';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { GEAR_TYPES } from '../../../db/tables/items/ItemTypes';
import { Enchant } from '../Enchant/Enchant';
import { EnchantGrade } from '../EnchantGrade/EnchantGrade';
import { Refine } from '../Refine/Refine';

/**
 * Puts used equipment into the open refining, grading or enchanting window, not onto the character. True if one is
 * open.
 */
export function offerToWorkbench(entry: ItemEntry): boolean {
    if (!GEAR_TYPES.includes(entry.type)) return false;
    if (Refine.isRefineOpen()) Refine.onRequestItemRefine(entry);
    else if (hasFeature('gradingByUse') && EnchantGrade.isEnchantGradeOpen()) {
        EnchantGrade.onRequestItemEnchantGrade(entry);
    } else if (hasFeature('enchanting') && Enchant.isEnchantOpen()) Enchant.onRequestItemEnchant(entry);
    else return false;
    return true;
}
