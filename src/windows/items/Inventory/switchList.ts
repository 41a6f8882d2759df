import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { addItemMessage } from '../../../player/chat/addItemMessage';
import { ChatType } from '../../../player/chat/lineKinds';

const MSG_REGISTERED = 3143;
const MSG_UNREGISTERED = 3144;

const tell = (entry: ItemEntry, id: number) =>
    addItemMessage(getItemName(entry, { plainText: true }), id, ChatType.BLUE);

function findKnown(index: number): ItemEntry | undefined {
    const entry = bag.find(index);
    if (!entry) console.warn(`Item with index ${index} not found in inventory.`);
    return entry;
}

/** Adds an item to the second set of equipment, after the server has registered it. */
export function addToSwitchList(index: number): void {
    const entry = findKnown(index);
    if (!entry) return;
    bag.register(entry);
    tell(entry, MSG_REGISTERED);
}

export function removeFromSwitchList(index: number): void {
    const entry = findKnown(index) && bag.unregister(index);
    if (entry) tell(entry, MSG_UNREGISTERED);
}
