import { countOf } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { type StoreEntry, UNLIMITED } from './Basket';

/** A record of a shop's packet. */
export type ListedItem = Partial<StoreEntry>;

/** What a shop lists. A record without an index goes by its position, and one without a count never runs out. */
export const readGoods = (list: readonly ListedItem[]): StoreEntry[] =>
    list.map((item, position) => ({
        ITID: 0,
        type: 0,
        index: position,
        ...item,
        count: item.count || UNLIMITED,
        IsIdentified: true,
    }));

/** The player's items that a dealer names by their inventory indexes, but for locked favourites. */
export const readSellable = (list: readonly ListedItem[]): StoreEntry[] =>
    list.flatMap(({ index = -1, price, overchargeprice }) => {
        const item = bag.carried.get(index);
        if (!item || (bag.locks.npcsalelock && item.PlaceETCTab)) return [];
        return { ...item, price, overchargeprice, count: countOf(item) };
    });

/** The player's items that a buying store wants. */
export const readWanted = (list: readonly ListedItem[]): StoreEntry[] =>
    list.flatMap(({ ITID = 0, price, count }) => {
        const item = bag.carried.findById(ITID);
        return item ? { ...item, price, count: countOf(item), maxCount: count ?? 0 } : [];
    });
