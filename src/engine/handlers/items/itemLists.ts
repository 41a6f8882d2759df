import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { bag } from '../../../player/belongings/bag';
import { cart } from '../../../player/belongings/cart';
import { getFavoritePlacement } from '../../../player/belongings/itemRules';

/** The values of `invType`, which tells where the items of a list are. */
export const LIST_OWNER = { INVENTORY: 0, CART: 1, STORAGE: 2, GUILD_STORAGE: 3 } as const;

type ItemListPacket = { readonly itemInfo: ItemEntry[] } | { readonly ItemInfo: ItemEntry[] };
/** The first version of the packet that adds an item has no item type. */
type AddedItem = Omit<ItemEntry, 'type'> & {
    readonly type?: number;
    readonly grade?: number;
    readonly favorite?: number;
    readonly look?: number;
};

const UNKNOWN_TYPE = -1;

export const getRecords = (packet: ItemListPacket): ItemEntry[] =>
    'itemInfo' in packet ? packet.itemInfo : packet.ItemInfo;

/**
 * Converts an added item to an entry like those of the item lists. Its packet has other names for grade, favourite mark
 * and view.
 */
export function toEntry({ grade, favorite, look, type = UNKNOWN_TYPE, ...fields }: AddedItem): ItemEntry {
    const entry: ItemEntry = { ...fields, type };
    if (grade !== undefined) entry.enchantgrade = grade;
    if (look !== undefined) entry.wItemSpriteNumber = look;
    if (favorite) entry.PlaceETCTab = getFavoritePlacement(entry);
    return entry;
}

/** The list that the server is sending in parts, and the indexes that have arrived. */
let told = { owner: -1, indexes: new Set<number>() };

export function beginList(owner: number): void {
    told = { owner, indexes: new Set() };
}

export function noteListed(owner: number, entries: readonly ItemEntry[]): void {
    if (owner === told.owner) for (const { index } of entries) told.indexes.add(index);
}

export function endList(owner: number): void {
    if (owner !== told.owner) return;
    if (owner === LIST_OWNER.INVENTORY) bag.keepOnly(told.indexes);
    else if (owner === LIST_OWNER.CART) cart.keepOnly(told.indexes);
    beginList(-1);
}

export function reportUnknownOwner(packetName: string, invType: number): void {
    console.error(`[PACKET.ZC.${packetName}] - Unknown invType '${invType}'.`);
}
