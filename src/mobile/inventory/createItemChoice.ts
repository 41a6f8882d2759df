import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { getResourceName } from '../../db/lookups/items/itemInfo';
import { createButton, createElement } from '../../ui/kit/createElement';
import { getPlainItemName, showIcon } from '../kit/showIcon';

/** Creates a button for a list of items, with an icon, a name and a note. */
export function createItemChoice(
    entry: ItemEntry,
    note: string,
    choose: () => void,
    itemName = getPlainItemName(entry),
): HTMLButtonElement {
    const icon = createElement('img');
    showIcon(icon, getResourceName(entry));
    const button = createButton('', choose, { className: 'touch-item-choice' });
    const name = createElement('span', { text: itemName }, createElement('small', { text: note }));
    button.append(icon, name);
    return button;
}
