import { countOf } from '../../../db/lookups/items/ItemEntry';
import type { ItemList } from '../../../player/belongings/ItemList';

/** What the rules of refining, grading and enchanting read of the inventory. */
export type Holdings = Pick<ItemList, 'get' | 'findById'>;

/** The pieces in the first stack of an item. */
export function countHeld(holdings: Holdings, itemId: number): number {
    const stack = holdings.findById(itemId);
    return stack ? countOf(stack) : 0;
}
