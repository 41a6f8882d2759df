// Parts that the windows for refining, grading and enchanting share.

import { getItemName, type ItemNameOptions } from '../../../db/lookups/items/getItemName';
import type { BareItem, ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { attachDragSource } from '../../../ui/drag/attachDragSource';
import { applyDataAttributes } from '../../../ui/elements/applyDataAttributes';
import { createElement } from '../../../ui/kit/createElement';
import { createMarkup } from '../../../ui/kit/gameText';
import { showItemGrade, showItemIcon } from '../../../ui/kit/items/itemCells';
import type { GUIComponent } from '../../../ui/window/GUIComponent';
import { Inventory } from '../../items/Inventory/Inventory';
import { toggleItemDetails } from '../../items/ItemInfo/itemDetails';

export const FIRST_PLACE = { left: 300, top: 200 } as const;

export interface Face {
    readonly background?: string;
    readonly hover?: string;
    readonly down?: string;
}

/** An element with pictures of the interface folder. */
export function createFace(className: string, face: Face, ...children: (Node | string)[]): HTMLElement {
    const element = createElement('div', className);
    for (const [state, picture] of Object.entries(face)) if (picture) element.dataset[state] = picture;
    applyDataAttributes(element);
    element.append(...children);
    return element;
}

export function createIcon(item: BareItem): HTMLElement {
    const icon = createElement('div', 'icon');
    showItemIcon(icon, item);
    if (item.enchantgrade) showItemGrade(icon.appendChild(createElement('div', 'badge')), item);
    return icon;
}

/** The icon of a material, which always has the unidentified picture. */
export function createMaterialIcon(itemId: number): HTMLElement {
    const icon = createIcon({ ITID: itemId });
    icon.dataset.itemId = String(itemId);
    return icon;
}

/** The element for the item that is refined, graded or enchanted. */
export function createWorkpiece(entry: ItemEntry): HTMLElement {
    const icon = createIcon(entry);
    icon.draggable = true;
    icon.dataset.index = String(entry.index);
    return icon;
}

export const createName = (item: BareItem, options?: ItemNameOptions): Node => createMarkup(getItemName(item, options));

/** Shows the inventory at the window's right, with their lower edges level. */
export function showInventoryBeside(owner: GUIComponent): void {
    const { _host: host, ui } = owner;
    const inventory = Inventory.getUI();
    if (!inventory || !host) return;
    if (!inventory.isShown) inventory.toggle();
    const measure = () => inventory._host?.getBoundingClientRect() ?? new DOMRect();
    const { left, top, right, bottom, width } = host.getBoundingClientRect();
    inventory.ui?.css({
        position: 'absolute',
        left: left ? right : FIRST_PLACE.left,
        top: top ? Math.max(bottom - measure().height, 0) : FIRST_PLACE.top,
    });
    // On a phone the inventory has a fixed place, so this window moves instead.
    if (left && measure().left < right - 1) ui?.css({ left: Math.max(measure().left - width, 0) });
    // If there is no room for both, this window is in front. A touch on the rest of the inventory brings that to the
    // front.
    owner.focus();
}

/** A right click on the workpiece or on a material that the player holds toggles its details. */
export function attachDetails(window: GUIComponent, bench: string): void {
    window.query(bench).addEventListener('contextmenu', (event) => {
        event.preventDefault();
        const { itemId, index } = (event.target as Element).closest<HTMLElement>('.icon')?.dataset ?? {};
        const entry = itemId ? bag.carried.findById(Number(itemId)) : bag.carried.get(Number(index));
        if (entry) toggleItemDetails(entry, { compare: true, from: window });
    });
}

/** A double click takes the workpiece out, and so does a drag that ends outside the window. */
export function attachTakeOut(owner: GUIComponent, slot: HTMLElement, takeOut: () => void): void {
    let isDragged = false;
    const release = ({ clientX: x, clientY: y }: MouseEvent | Touch) => {
        const box = owner._host?.getBoundingClientRect();
        if (isDragged && box && (x < box.left || x > box.right || y < box.top || y > box.bottom)) takeOut();
        isDragged = false;
    };
    attachDragSource(slot, {
        itemSelector: '.icon',
        // The item has never left the inventory, so the drag has no data that another window could take.
        getPayload: () => ({ type: 'item', from: owner.name, data: {} }),
        onStart: () => {
            isDragged = true;
        },
    });
    slot.addEventListener('dragend', release);
    slot.addEventListener('touchend', ({ changedTouches }) => release(changedTouches[0]));
    slot.addEventListener('dblclick', takeOut);
}

/** Changes an item that was worked on, and marks it as new, so that the player notices it. */
export function changeInventoryItem(index: number, changes: Partial<ItemEntry>): void {
    if (bag.change(index, changes)) bag.markNew(index);
}
