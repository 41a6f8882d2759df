import { parseItemLink } from '../../db/lookups/items/itemLinks';
import { onGameLink } from '../../ui/kit/gameText';
import { showItemDetails } from '../items/ItemInfo/itemDetails';

/** Lets a click on a chat's item link inside a container show that item's details. */
export function openItemLinks(container: HTMLElement): void {
    onGameLink(container, {
        chatItem(tag) {
            const item = parseItemLink(tag);
            if (item) showItemDetails(item);
        },
    });
}
