import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { isWorn } from '../../player/belongings/itemRules';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { Inventory } from '../../windows/items/Inventory/Inventory';

/** What is carried and what is worn, each index once. */
export function inventoryWithEquipped(): ItemEntry[] {
    const { list = [], equippedItems = [] } = Inventory.getUI() ?? {};
    const byIndex = new Map(list.map((entry) => [entry.index, entry]));
    for (const index of equippedItems) {
        const piece = Equipment.getUI()?.getEquippedItem(index);
        if (piece) byIndex.set(index, piece);
    }
    return [...byIndex.values()];
}

export const isEquipped = (entry: ItemEntry): boolean =>
    Boolean(entry.equipped || isWorn(entry) || Equipment.getUI()?.getEquippedItem(entry.index));
