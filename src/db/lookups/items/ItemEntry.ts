import type { ItemOption, ItemSlot } from '../../../network/packets/items/itemRecords';

/**
 * A stack of items in the inventory, the cart, the storage or a trade. It has only those fields that were in the packet
 * that brought it.
 */
export interface ItemEntry {
    /** The stack's number in the inventory, cart or storage. Requests to the server name the stack by it. */
    index: number;
    ITID: number;
    /** One of `ItemTypes`. */
    type: number;
    /** The number of pieces. Equipment has no such field, so read it with `countOf`. */
    count?: number;
    IsIdentified?: number | boolean;
    IsDamaged?: number | boolean;
    /** The places where the item can be worn, as bits of `EquipLocations`. */
    location?: number;
    /**
     * The places where the item is worn, as the server's item lists have them. Ammunition and cards have some even
     * while they aren't worn, so read `equipped` instead.
     */
    WearState?: number;
    /** The same as `location`. Some packets use this name. */
    WearLocation?: number;
    RefiningLevel?: number;
    /** The item's grade, from 1 for D to 4 for A. */
    enchantgrade?: number;
    slot?: ItemSlot;
    /** When the item's rental ends, in seconds since 1970. */
    HireExpireDate?: number;
    bindOnEquipType?: number;
    /** The number of the item's look when it is worn. */
    wItemSpriteNumber?: number;
    nRandomOptionCnt?: number;
    /**
     * The random options at positions 1 to 5. Position 0 is unused, and becomes null when the item is dragged: read
     * them with `listOptions`.
     */
    Options?: readonly (ItemOption | null | undefined)[];
    /** Not 0 for an item in the favourite tab. */
    PlaceETCTab?: number;

    /** The places where the item is worn now; 0 or missing while it isn't worn. */
    equipped?: number;
    /** The display name, which an item link needs. */
    name?: string;
}

/**
 * An item that needn't lie in anybody's inventory: a card in a slot, a reward, or a link in the chat (whose id may be a
 * text).
 */
export interface BareItem extends Readonly<Partial<Omit<ItemEntry, 'ITID'>>> {
    readonly ITID: number | string;
}

/** An item that is bound to its owner has this number in place of its last card. */
export const BOUND = 1;

export const countOf = ({ count }: Pick<ItemEntry, 'count'>): number => count || 1;

/** The random options of an item, in order. */
export const listOptions = ({ Options = [] }: Pick<BareItem, 'Options'>): ItemOption[] =>
    Options.filter((option): option is ItemOption => (option?.index ?? 0) > 0);
