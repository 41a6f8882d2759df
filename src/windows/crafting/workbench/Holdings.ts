import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';

/** What the rules of refining, grading and enchanting read of the inventory. */
export interface Holdings {
    getItemById(itemId: number): ItemEntry | null;
    getItemByIndex(index: number): ItemEntry | null;
}

/** The pieces in the first stack of an item. */
export function countHeld(holdings: Holdings, itemId: number): number {
    const stack = holdings.getItemById(itemId);
    return stack ? countOf(stack) : 0;
}
