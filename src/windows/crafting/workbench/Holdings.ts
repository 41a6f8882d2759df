import { countOf } from '../../../db/lookups/items/ItemEntry';
import type { ItemList } from '../../../player/belongings/ItemList';

/** The part of the inventory that the rules for refining, grading and enchanting need. */
export type Holdings = Pick<ItemList, 'get' | 'findById'>;

/** The number of pieces in the first stack of an item. */
export function countHeld(holdings: Holdings, itemId: number): number {
    const stack = holdings.findById(itemId);
    return stack ? countOf(stack) : 0;
}
