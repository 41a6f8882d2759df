import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { createElement } from '../../../ui/kit/createElement';
import { createItemCell } from '../../../ui/kit/items/itemCells';
import { showPicture } from '../../../ui/kit/showPicture';
import type { InventoryOptions } from './inventoryMarkup';

export interface CellMarks {
    readonly isNew: boolean;
    /** Whether the item belongs to the player's second set of equipment. */
    readonly isSwitched: boolean;
}

const LAYERS = [
    ['.new_item', 'isNew', 'basic_interface/new_item.bmp'],
    ['.switch1', 'isSwitched', 'swap_equipment/bg_change.bmp'],
    ['.switch2', 'isSwitched', 'swap_equipment/ico_change.bmp'],
] as const;

export function showCellMarks(cell: HTMLElement, marks: CellMarks): void {
    for (const [selector, mark, picture] of LAYERS) {
        const layer = cell.querySelector<HTMLElement>(selector);
        if (layer) showPicture(layer, marks[mark] ? picture : undefined);
    }
}

export function createInventoryCell(entry: ItemEntry, options: InventoryOptions, marks: CellMarks): HTMLElement {
    const cell = createItemCell(entry, 'grid', Boolean(options.enchantGrade));
    if (options.equipSwitch)
        cell.firstElementChild?.after(createElement('div', 'switch1'), createElement('div', 'switch2'));
    cell.prepend(createElement('div', 'new_item'));
    showCellMarks(cell, marks);
    return cell;
}
