import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { createItemCell } from '../../../ui/kit/items/itemCells';
import { showPicture } from '../../../ui/kit/showPicture';
import type { InventoryOptions } from './inventoryMarkup';

export interface CellMarks {
    readonly isNew: boolean;
    /** Registered for switching. */
    readonly isSwitched: boolean;
}

const LAYERS = [
    ['.new_item', 'isNew', 'basic_interface/new_item.bmp'],
    ['.switch1', 'isSwitched', 'swap_equipment/bg_change.bmp'],
    ['.switch2', 'isSwitched', 'swap_equipment/ico_change.bmp'],
] as const;

const createLayer = (className: string) => Object.assign(document.createElement('div'), { className });

export function showCellMarks(cell: HTMLElement, marks: CellMarks): void {
    for (const [selector, mark, picture] of LAYERS) {
        const layer = cell.querySelector<HTMLElement>(selector);
        if (layer) showPicture(layer, marks[mark] ? picture : undefined);
    }
}

export function createInventoryCell(entry: ItemEntry, options: InventoryOptions, marks: CellMarks): HTMLElement {
    const cell = createItemCell(entry, 'grid', Boolean(options.enchantGrade));
    if (options.equipSwitch) cell.firstElementChild?.after(createLayer('switch1'), createLayer('switch2'));
    cell.prepend(createLayer('new_item'));
    showCellMarks(cell, marks);
    return cell;
}
