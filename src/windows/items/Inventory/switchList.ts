import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ChatType } from '../../chat/lineKinds';
import { addItemMessage } from '../../kit/addItemMessage';
import { Equipment } from '../Equipment/Equipment';
import { SwitchEquip } from '../SwitchEquip/SwitchEquip';

const MSG_REGISTERED = 3143;
const MSG_UNREGISTERED = 3144;

const tell = (entry: ItemEntry, id: number) =>
    addItemMessage(getItemName(entry, { plainText: true }), id, ChatType.BLUE);

function takeOut(list: ItemEntry[], entry: ItemEntry): void {
    list.splice(list.indexOf(entry), 1);
    SwitchEquip.unEquip(entry.index, entry.location ?? 0);
}

export const showRegistered = (entry: ItemEntry): void => SwitchEquip.equip(entry, entry.location ?? 0, true);

/** Registers an entry for switching, and gives the one that had its location until now. */
export function addToSwitchList(list: ItemEntry[], entry: ItemEntry): ItemEntry | undefined {
    const displaced = list.find(({ location }) => location === entry.location);
    if (displaced) takeOut(list, displaced);
    list.push(entry);
    showRegistered(entry);
    tell(entry, MSG_REGISTERED);
    return displaced;
}

export function removeFromSwitchList(list: ItemEntry[], entry: ItemEntry): void {
    const registered = list.find(({ index }) => index === entry.index);
    if (!registered) return;
    takeOut(list, registered);
    tell(entry, MSG_UNREGISTERED);
    Equipment.equipItemsToSwitch();
    list.forEach(showRegistered);
}
