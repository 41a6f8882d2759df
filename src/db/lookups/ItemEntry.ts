export interface ItemEntryCards {
    readonly card1: number;
    readonly card2: number;
    readonly card3: number;
    readonly card4: number;
}

export interface ItemEntryOption {
    readonly index: number;
    readonly value: number;
    readonly param: number;
}

/** What the database reads of an item that somebody has. The options begin at position 1. */
export interface ItemEntry {
    readonly ITID: number | string;
    readonly IsIdentified?: number | boolean;
    readonly RefiningLevel?: number;
    /** 1 for D to 4 for A. */
    readonly enchantgrade?: number;
    readonly slot?: ItemEntryCards;
    readonly Options?: readonly ItemEntryOption[];
    /** Item links need these as well. */
    readonly name?: string;
    readonly location?: number;
    readonly type?: number;
    readonly wItemSpriteNumber?: number;
}
