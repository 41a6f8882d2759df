import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { createItemLink } from '../../../db/lookups/items/itemLinks';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { typedLine } from '../../../player/chat/typedLine';
import type { DropRules } from '../../../ui/drag/attachDropTarget';
import { askAmount } from '../../../ui/kit/prompts';
import { Mail } from '../../mail/Mail/Mail';
import { WriteWodex } from '../../mail/WriteWodex';
import { listMoveRules } from '../inventoryTransfer';

const EXPANSION_ITEMS = [25_791, 25_792, 25_793];
const MSG_NO_EXPANSION_ITEM = 3564;

/** Asks whether the server offers more room. The answer opens a box, in which more room costs an item. */
export const roomOffer = new AwaitedAnswer();

/**
 * What happens to an item that is dropped on the inventory. The window from which it comes decides how the server is
 * asked to give it back.
 */
export const listDropRules = (): DropRules<ItemEntry> => ({
    ...listMoveRules('Inventory'),
    Mail: ({ count }) => askAmount(count, () => Mail.reqRemoveItem()),
    WriteWodex: ({ index, count }) => askAmount(count, (amount) => WriteWodex.requestRemoveItemWodex(index, amount)),
});

export function linkInChat(entry: ItemEntry): void {
    entry.name = getItemName(entry, { plainText: true });
    const link = createItemLink(entry);
    if (link) typedLine.begin({ itemLink: link });
}

/** In this packet, 0 means a favourite and 1 means none. */
export function requestFavorite({ index }: ItemEntry, isFavorite: boolean): void {
    sendRequest(PACKET.CZ.INVENTORY_TAB, { item_index: index, favorite: isFavorite ? 0 : 1 });
}

export function requestExpansion(carried: readonly ItemEntry[]): void {
    if (carried.some(({ ITID }) => EXPANSION_ITEMS.includes(ITID))) {
        roomOffer.ask(() => sendRequest(PACKET.CZ.REQ_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE));
    } else {
        addChatMessage(MSG_NO_EXPANSION_ITEM);
    }
}
