import { hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { Equipment } from '../../../windows/items/Equipment/Equipment';
import { Inventory } from '../../../windows/items/Inventory/Inventory';
import { listCartHooks, setCartRequests } from './cartAnswers';
import { listCraftingHooks, setCraftingRequests } from './craftingAnswers';
import { listEquipmentHooks } from './equipmentAnswers';
import { listGroundItemHooks } from './groundItems';
import { listInventoryHooks } from './inventoryAnswers';
import { toMoveRequest } from './itemLists';
import { listRecipeHooks } from './recipeAnswers';

/** Items on the ground and in the player's hands. */
export const ItemHandlers = {
    init(): void {
        hookPackets([...listGroundItemHooks(), ...listInventoryHooks(), ...listEquipmentHooks(), ...listCartHooks()]);
        hookPackets([...listCraftingHooks(), ...listRecipeHooks()]);
        setCartRequests();
        setCraftingRequests();
        Inventory.reqMoveItemToWriteWodex = toMoveRequest((move) => sendRequest(PACKET.CZ.REQ_ADD_ITEM_WODEX, move));
        Equipment.onCheckPlayerEquipment = (AID) => sendRequest(PACKET.CZ.EQUIPWIN_MICROSCOPE, { AID });
    },
};
