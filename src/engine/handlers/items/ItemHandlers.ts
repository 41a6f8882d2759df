import { hookPackets } from '../../../network/hookPackets';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { listCartHooks } from './cartAnswers';
import { listCraftingHooks, requestCardTargets } from './craftingAnswers';
import { listEquipmentHooks } from './equipmentAnswers';
import { listGroundItemHooks } from './groundItems';
import { listInventoryHooks } from './inventoryAnswers';
import { listRecipeHooks } from './recipeAnswers';

/** Items on the ground and in the player's hands. */
export const ItemHandlers = {
    init(): void {
        hookPackets([...listGroundItemHooks(), ...listInventoryHooks(), ...listEquipmentHooks(), ...listCartHooks()]);
        hookPackets([...listCraftingHooks(), ...listRecipeHooks()]);
        Inventory.onUseCard = requestCardTargets;
    },
};
