import { countOf } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { findPlainest } from '../../../player/belongings/findPlainest';
import { type StoreEntry, UNLIMITED } from './Basket';

/** An item in a shop's packet. */
export type ListedItem = Partial<StoreEntry>;

/**
 * Reads the goods of a shop. Without an index, an item's position is used; without a count, the item never runs out.
 */
export const readGoods = (list: readonly ListedItem[]): StoreEntry[] =>
    list.map((item, position) => ({
        ITID: 0,
        type: 0,
        index: position,
        ...item,
        count: item.count || UNLIMITED,
        IsIdentified: true,
    }));

/**
 * The items that the player can sell to a dealer. The dealer names their inventory indexes, and locked favourites are
 * left out.
 */
export const readSellable = (list: readonly ListedItem[]): StoreEntry[] =>
    list.flatMap(({ index = -1, price, overchargeprice }) => {
        const item = bag.carried.get(index);
        if (!item || (bag.locks.npcsalelock && item.PlaceETCTab)) return [];
        return { ...item, price, overchargeprice, count: countOf(item) };
    });

/** The player's items that a buying store wants. */
export const readWanted = (list: readonly ListedItem[]): StoreEntry[] =>
    list.flatMap(({ ITID = 0, price, count }) => {
        const item = findPlainest(ITID);
        return item ? { ...item, price, count: countOf(item), maxCount: count ?? 0 } : [];
    });
