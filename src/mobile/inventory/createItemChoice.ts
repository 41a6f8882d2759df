import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { createButton, createElement } from '../../ui/kit/createElement';
import { getItemIconName, getPlainItemName, showIcon } from '../kit/showIcon';

/** A button of a list of items: the icon, the name and a note. */
export function createItemChoice(entry: ItemEntry, note: string, choose: () => void): HTMLButtonElement {
    const icon = createElement('img');
    showIcon(icon, getItemIconName(entry));
    const button = createButton('', choose, { className: 'touch-item-choice' });
    const name = createElement('span', { text: getPlainItemName(entry) }, createElement('small', { text: note }));
    button.append(icon, name);
    return button;
}
