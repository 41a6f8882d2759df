import { ensureEntry } from './ensureEntry';
import { type ItemRecord, ItemTable } from './tables/items/ItemTable';

/** An item's record, which is created if it is missing. Each loader changes only the fields that it knows. */
export const ensureItem = (itemId: number | string): ItemRecord => ensureEntry(ItemTable, itemId, () => ({}));
