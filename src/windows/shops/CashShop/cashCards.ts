import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { applyAllDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import type { CartLine, CashItem } from './CashCart';

export const nameOf = ({ itemId }: CashItem): string => getItemInfo(itemId).identifiedDisplayName ?? '';

function createButton(className: string, text: string, pictures: DOMStringMap = {}): HTMLElement {
    const button = createElement('button', className, text);
    Object.assign(button.dataset, pictures);
    return button;
}

function createBox(className: string, background: string, item: CashItem, ...controls: HTMLElement[]): HTMLElement {
    const box = createElement('div', className);
    Object.assign(box.dataset, { id: item.itemId, background });
    const picture = createElement('div', 'icon');
    showPicture(picture, `collection/${getItemInfo(item.itemId).identifiedResourceName}.bmp`);
    box.append(createElement('div', 'name', nameOf(item)), picture, ...controls);
    return box;
}

export function createCard(item: CashItem): HTMLElement {
    const pictures = { background: 'cashshop/btn_add_normal.bmp', down: 'cashshop/btn_add_press.bmp' };
    const price = createElement('div', 'price', String(item.price));
    const card = createBox(
        'card',
        'cashshop/img_shop_itembg.bmp',
        item,
        price,
        createButton('add', 'Purchase', pictures),
    );
    return Object.assign(card, { title: nameOf(item), draggable: true });
}

export function createCartLine(line: CartLine): HTMLElement {
    const counter = createElement('div', 'counter');
    counter.append(
        createButton('down', '▼'),
        createElement('span', 'count', `${line.amount}`),
        createButton('up', '▲'),
    );
    const price = createElement('div', 'price', `${line.price} C`);
    const remove = createButton('delete', '×', { background: 'cashshop/btn_close.bmp' });
    return createBox('line', 'cashshop/img_shop_itembg2.bmp', line, counter, price, remove);
}

export function showBoxes(container: HTMLElement, boxes: readonly HTMLElement[]): void {
    container.replaceChildren(...boxes);
    applyAllDataAttributes(container, false);
}
