import { ensureEntry } from './ensureEntry';
import { type ItemRecord, ItemTable } from './tables/items/ItemTable';

/** An item's record, created when the item is new. Loaders change the fields that they know and leave the others. */
export const ensureItem = (itemId: number | string): ItemRecord => ensureEntry(ItemTable, itemId, () => ({}));
