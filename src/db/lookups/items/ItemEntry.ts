import type { ItemOption, ItemSlot } from '../../../network/packets/items/itemRecords';

/**
 * One stack of items in the inventory, the cart, the storage or a trade. Packets bring it, windows hold it and drags
 * carry a copy of it. It has only the fields of the packet that brought it.
 */
export interface ItemEntry {
    /** The place in the list that holds it. */
    index: number;
    ITID: number;
    /** One of `ItemTypes`. */
    type: number;
    /** Equipment has none: read it with `countOf`. */
    count?: number;
    IsIdentified?: number | boolean;
    IsDamaged?: number | boolean;
    /** The `EquipLocations` that it can be worn on. */
    location?: number;
    /** What a list says of where it is worn. Ammunition and cards have some even when they aren't: see `equipped`. */
    WearState?: number;
    /** What some packets call the location. */
    WearLocation?: number;
    RefiningLevel?: number;
    /** 1 for D to 4 for A. */
    enchantgrade?: number;
    slot?: ItemSlot;
    /** The end of a rental, in seconds since 1970. */
    HireExpireDate?: number;
    bindOnEquipType?: number;
    /** The view id of the worn item. */
    wItemSpriteNumber?: number;
    nRandomOptionCnt?: number;
    /** At positions 1 to 5. Position 0 is a hole, and null after a drag: read them with `listOptions`. */
    Options?: readonly (ItemOption | null | undefined)[];
    /** Stands in the favourite tab. */
    PlaceETCTab?: number;

    /** Those that it is worn on now; 0 or missing while it isn't worn. */
    equipped?: number;
    /** The display name, which an item link needs. */
    name?: string;
}

/** An item that need not be anybody's: a card in a slot, a reward, a link in the chat (whose id may be a text). */
export interface BareItem extends Readonly<Partial<Omit<ItemEntry, 'ITID'>>> {
    readonly ITID: number | string;
}

export const countOf = ({ count }: Pick<ItemEntry, 'count'>): number => count || 1;

/** The random options that an item has, in their order. */
export const listOptions = ({ Options = [] }: Pick<BareItem, 'Options'>): ItemOption[] =>
    Options.filter((option): option is ItemOption => (option?.index ?? 0) > 0);
