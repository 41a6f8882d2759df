import { getItemName, type ItemNameOptions } from '../../../db/lookups/items/getItemName';
import { type BareItem, countOf, type ItemEntry, listOptions } from '../../../db/lookups/items/ItemEntry';
import { getResourceName } from '../../../db/lookups/items/itemInfo';
import { GEAR_TYPES } from '../../../db/tables/items/ItemTypes';
import { createMarkup } from '../gameText';
import { showPicture } from '../showPicture';

/** The length of the longest name that fits into two lines of a narrow row, unless a very long price stands beside it. */
const TWO_LINES = 34;

/** The layout of an item list: "grid" has cells of 32 by 32 pixels, "rows" has the item's name beside its icon. */
export type ItemLayout = 'grid' | 'rows';

const AMOUNT = '<div class="amount"><span class="count"></span></div>';
const CELL_CONTENT: Readonly<Record<ItemLayout, string>> = {
    grid: `<div class="icon"></div><div class="grade"></div>${AMOUNT}`,
    rows: `<div class="icon"></div>${AMOUNT}<span class="name"></span>`,
};

/** A finished cell for each layout. Copying it is much faster than building a new one. */
const models: Partial<Record<ItemLayout, HTMLElement>> = {};

function createModel(layout: ItemLayout): HTMLElement {
    const model = document.createElement('div');
    model.className = 'item';
    model.innerHTML = CELL_CONTENT[layout];
    return model;
}

/** Makes an item's icon the background of an element; undefined clears it. */
export function showItemIcon(element: HTMLElement, item: BareItem | undefined): void {
    showPicture(element, item && `item/${getResourceName(item)}.bmp`);
}

export function showItemGrade(element: HTMLElement, item: BareItem | undefined): void {
    showPicture(element, item?.enchantgrade ? `grade_enchant/grade_icon${item.enchantgrade}.bmp` : undefined);
}

/** An item's full name, with its maker's name in colour, and a plain text after it. */
export function createItemName(item: BareItem, suffix = '', options?: ItemNameOptions): Node | string {
    const name = getItemName(item, options);
    if (!/[<&]/.test(name)) return name + suffix;
    const nodes = document.createDocumentFragment();
    nodes.append(createMarkup(name), suffix);
    return nodes;
}

/**
 * The label of a cell in a grid, such as "Apple: 5 ea". For equipment with options, it says "Quantity" instead of "ea".
 * It tells all cards, because a cell can be dragged away, even onto the ground.
 */
export function createCellLabel(entry: ItemEntry, equipmentTypes = GEAR_TYPES): Node | string {
    const hasOptions = equipmentTypes.includes(entry.type) && listOptions(entry).length > 0;
    return createItemName(entry, `: ${countOf(entry)} ${hasOptions ? 'Quantity' : 'ea'}`, { showAllCards: true });
}

/** The hover label of a row, "Apple 5 ea". */
export const createRowLabel = (entry: ItemEntry, options?: ItemNameOptions): Node | string =>
    createItemName(entry, ` ${countOf(entry)} ea`, options);

/** The name of an item in a list of what the player can give up. It tells all cards. */
export const createOfferedName = (item: BareItem): Node | string => createItemName(item, '', { showAllCards: true });

/** The hover label of an item that the player can give up. */
export const createOfferedLabel = (entry: ItemEntry): Node | string => createRowLabel(entry, { showAllCards: true });

/** The number to show for an item. For equipment, a row shows none, and a cell shows 1. */
export const getCountText = (entry: ItemEntry, layout: ItemLayout): string =>
    String(layout === 'grid' ? countOf(entry) : entry.count || '');

/**
 * Creates an item's cell: `.item[data-index]` with `.icon`, `.amount .count` and, depending on the layout, `.grade` or
 * `.name`.
 */
export function createItemCell(entry: ItemEntry, layout: ItemLayout, showsGrade = true): HTMLElement {
    models[layout] ??= createModel(layout);
    const cell = models[layout].cloneNode(true) as HTMLElement;
    const icon = cell.firstElementChild as HTMLElement;
    const second = icon.nextElementSibling as HTMLElement;
    const third = cell.lastElementChild as HTMLElement;
    cell.setAttribute('data-index', String(entry.index));
    showItemIcon(icon, entry);
    (layout === 'grid' ? third : second).firstElementChild?.append(getCountText(entry, layout));
    if (layout === 'rows') third.append(createItemName(entry));
    else if (showsGrade && entry.enchantgrade) showItemGrade(second, entry);
    return cell;
}

/** Creates the row of an item that the player can give up. */
export function createOfferedRow(entry: ItemEntry): HTMLElement {
    const row = createItemCell(entry, 'rows');
    const name = row.lastElementChild as HTMLElement;
    name.replaceChildren(createOfferedName(entry));
    name.classList.toggle('long', name.textContent.length > TWO_LINES);
    return row;
}
