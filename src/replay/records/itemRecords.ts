/*
 * Turns the item records of a container into the lists that the item windows use. readItemLists
 * chooses the list by record id, and readList finds out how long one item is and cuts the data
 * accordingly. Each piece is read as tagged values or, if these don't add up, at fixed offsets;
 * toEntry then adds the names and defaults that the windows expect. The file names neither the
 * layout nor the item types, so both are inferred, and the checks for this depend on the constants
 * below.
 */
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../db/tables/items/EquipLocations';
import { ItemTypes } from '../../db/tables/items/ItemTypes';
import type { ItemOption } from '../../network/packets/items/itemRecords';
import { type ContainerView, cutEntries, viewOf } from '../format/ContainerView';
import type { ReplayRecord } from '../format/containers';
import { ReplayElementId } from '../format/ReplayElementId';

const ReplayItemListId = {
    INVENTORY: ReplayElementId.InventoryItems,
    CART: ReplayElementId.CartItems,
    CART_MIRROR: ReplayElementId.CartMirrorItems,
    EQUIPPED: ReplayElementId.EquippedItems,
    EQUIPPED_COSTUME: ReplayElementId.EquippedShadowItems,
    STORAGE: ReplayElementId.StorageItems,
    GUILD_STORAGE: ReplayElementId.GuildStorageItems,
} as const;

/** The tags of the values in an item record of the tagged layout. */
const ReplayItemField = {
    START_CHAIN: 281,
    END_CHAIN: 282,
    POS: 285,
    WEAR_STATE: 286,
    QTY: 287,
    CARDS: 290,
    NAMEID: 291,
    REFINE: 295,
    SPRITE: 298,
    GRADE: 299,
    OPTIONS_COUNT: 300,
    OPTIONS: 301,
} as const;

/**
 * Gives undefined for ids that hold no item list, which readItemLists then skips.
 */
const LIST_NAMES: Readonly<Record<number, keyof ReplayItemLists | undefined>> = {
    [ReplayItemListId.INVENTORY]: 'inventory',
    [ReplayItemListId.CART]: 'cart',
    [ReplayItemListId.CART_MIRROR]: 'cartMirror',
    [ReplayItemListId.EQUIPPED]: 'equipped',
    [ReplayItemListId.EQUIPPED_COSTUME]: 'equippedCostume',
    [ReplayItemListId.STORAGE]: 'storage',
    [ReplayItemListId.GUILD_STORAGE]: 'guildStorage',
};

/** The lengths of an item record with and without random options, in the order in which they are tried. */
const STRIDES = [221, 172];
/**
 * Offset of the item id within a record. fits uses it to test a record length and readFixed to
 * read the id, so both must agree.
 */
const ITEM_ID_AT = 104;
const ITEM_ID_LIMIT = 5_000_000;
/**
 * A tag of two bytes and a length of four, which doesn't count these six.
 */
const TAG_HEAD_BYTES = 6;
const CARD_COUNT = 4;
const OPTION_COUNT = 5;
/**
 * Two bytes for the id, two for the value and one for the parameter. Five options take 25 bytes.
 */
const OPTION_BYTES = 5;
/** The game's index of the first item. A recording counts from 0. */
const FIRST_INDEX = 2;

/**
 * A mask of all costume and shadow places. One common bit is enough for a match.
 */
const COSTUME_LOCATIONS =
    EquipLocations.COSTUME_HEAD_TOP |
    EquipLocations.COSTUME_HEAD_MID |
    EquipLocations.COSTUME_HEAD_BOTTOM |
    EquipLocations.COSTUME_ROBE |
    EquipLocations.COSTUME_FLOOR |
    EquipLocations.SHADOW_ARMOR |
    EquipLocations.SHADOW_WEAPON |
    EquipLocations.SHADOW_SHIELD |
    EquipLocations.SHADOW_SHOES |
    EquipLocations.SHADOW_R_ACCESSORY_SHADOW |
    EquipLocations.SHADOW_L_ACCESSORY_SHADOW;

/**
 * First and last id of each range, both included. The ranges don't overlap, so their order has no
 * effect.
 */
const TYPES_BY_ID = [
    [501, 600, ItemTypes.HEALING],
    [601, 700, ItemTypes.USABLE],
    [4001, 4700, ItemTypes.CARD],
    [1101, 2100, ItemTypes.WEAPON],
    [2101, 2999, ItemTypes.ARMOR],
] as const;

/** The contents of an item record, named as in the replay format. */
interface RecordedItem {
    /**
     * Counted from 0. toEntry derives the game's index from it.
     */
    readonly slotIndex: number;
    readonly qty: number;
    readonly itemId: number;
    readonly refine: number;
    readonly grade: number;
    readonly cards: readonly number[];
    /** The item's options, without empty ones. */
    readonly options: readonly { readonly id: number; readonly value: number; readonly param: number }[];
    /**
     * Bits of EquipLocations, which guessType tests and toEntry passes on as the location.
     */
    readonly WearState: number;
}

/**
 * Holds the same facts under two sets of names, for example itemId and ITID, or refine and
 * RefiningLevel. Code that changes one has to change the other.
 */
type ReplayItem = ItemEntry & RecordedItem;

/** The item lists of a file. The last three are absent from a file without items. */
interface ReplayItemLists {
    readonly inventory: ReplayItem[];
    readonly cart: ReplayItem[];
    readonly equipped: ReplayItem[];
    readonly equippedCostume: ReplayItem[];
    readonly cartMirror?: ReplayItem[];
    readonly storage?: ReplayItem[];
    readonly guildStorage?: ReplayItem[];
}

function readCards(bytes: Uint8Array | undefined): number[] {
    // Fewer than 16 bytes give four empty cards and not a partial list.
    if (!bytes || bytes.length < CARD_COUNT * 4) return Array(CARD_COUNT).fill(0);
    return cutEntries(bytes, 4, (view) => view.getInt32(0, true)).slice(0, CARD_COUNT);
}

/**
 * All numbers are little-endian, and only the value is signed: the bytes 0a 00 fb ff 00 give id
 * 10, value -5 and param 0.
 */
const readOption = (view: DataView) => ({
    id: view.getUint16(0, true),
    value: view.getInt16(2, true),
    param: view.getUint8(4),
});

/**
 * Dropping empty options moves later ones forward: the ids 10, 0, 12 become 10, 12. A missing
 * value gives an empty list.
 */
const readOptions = (bytes: Uint8Array = new Uint8Array()) =>
    cutEntries(bytes.subarray(0, OPTION_COUNT * OPTION_BYTES), OPTION_BYTES, readOption).filter(({ id }) => id !== 0);

/**
 * The width follows from the number of bytes. Four bytes are read as signed, one or two as
 * unsigned, and a missing value or any other length gives 0.
 */
function readScalar(value: Uint8Array | undefined): number {
    if (value?.length === 1) return value[0];
    if (value?.length === 2) return viewOf(value).getUint16(0, true);
    return value?.length === 4 ? viewOf(value).getInt32(0, true) : 0;
}

/** Reads a record of tagged values. Returns undefined unless the values fill the record exactly. */
function readTagged(view: DataView, bytes: Uint8Array): RecordedItem | undefined {
    // If a tag occurs twice, the later value wins.
    const values = new Map<number, Uint8Array>();
    let at = 0;
    while (at + TAG_HEAD_BYTES <= bytes.length) {
        // With a length of 2 at position 0 the value ends at 0 + 6 + 2 = 8, where the next tag
        // starts. Each round advances by at least 6, so the loop ends.
        const end = at + TAG_HEAD_BYTES + view.getUint32(at + 2, true);
        values.set(view.getUint16(at, true), bytes.subarray(at + TAG_HEAD_BYTES, end));
        at = end;
    }
    // A length that points beyond the record leaves `at` too large, and leftover bytes leave it
    // too small. Either way the record isn't a tagged one, and the caller turns to readFixed.
    if (at !== bytes.length) return undefined;
    return {
        slotIndex: readScalar(values.get(ReplayItemField.POS)),
        WearState: readScalar(values.get(ReplayItemField.WEAR_STATE)),
        qty: readScalar(values.get(ReplayItemField.QTY)),
        cards: readCards(values.get(ReplayItemField.CARDS)),
        itemId: readScalar(values.get(ReplayItemField.NAMEID)),
        refine: readScalar(values.get(ReplayItemField.REFINE)),
        grade: readScalar(values.get(ReplayItemField.GRADE)),
        options: readOptions(values.get(ReplayItemField.OPTIONS)),
    };
}

/**
 * Offsets count from the start of the record. Options begin at 190, so a record of 221 bytes has
 * 31 left for them, and one of 172 bytes none. This layout gives no grade, hence 0.
 */
const readFixed = (view: DataView, bytes: Uint8Array): RecordedItem => ({
    slotIndex: view.getInt16(22, true),
    WearState: view.getInt32(42, true),
    qty: view.getInt16(52, true),
    cards: readCards(bytes.subarray(82)),
    itemId: view.getInt32(ITEM_ID_AT, true),
    refine: view.getUint8(134),
    grade: 0,
    options: readOptions(bytes.subarray(190)), // empty in the shorter layout
});

/**
 * Whether the data can have this layout, which the file doesn't name. It can if all numbers in the places of item ids
 * are plausible.
 */
function fits(data: Uint8Array, stride: number): boolean {
    // 442 bytes fit the length 221 twice but leave a remainder with 172. Only lengths such as
    // 38012, which both divide, leave the decision to the ids.
    if (data.length % stride !== 0) return false;
    const ids = cutEntries(data, stride, (view) => view.getInt32(ITEM_ID_AT, true));
    // Data in which all ids are 0 is refused, because it says nothing in favour of a layout.
    return ids.every((id) => id >= 0 && id < ITEM_ID_LIMIT) && ids.some((id) => id !== 0);
}

/** Guesses an item's type, which the file doesn't tell. */
function guessType({ itemId, WearState, refine, grade }: RecordedItem, listId: number): number {
    // The order decides: the costume list and places come before the weapon and ammo bits. The id
    // ranges count only if none of these, nor refine or grade, gave a type. Then 501 is a healing
    // item and 3000 falls to ETC.
    if (listId === ReplayItemListId.EQUIPPED_COSTUME || WearState & COSTUME_LOCATIONS) return ItemTypes.SHADOWGEAR;
    if (WearState & EquipLocations.WEAPON) return ItemTypes.WEAPON;
    if (WearState & EquipLocations.AMMO) return ItemTypes.AMMO;
    if (WearState > 0 || refine > 0 || grade > 0) return ItemTypes.ARMOR;
    return TYPES_BY_ID.find(([first, last]) => itemId >= first && itemId <= last)?.[2] ?? ItemTypes.ETC;
}

/** Puts the options at positions 1 to 5, where the item windows look for them. */
function placeOptions({ options }: RecordedItem): ItemOption[] {
    // Position 0 stays unset. Positions 1 to 5 are always filled, with zeros where the item has no
    // option.
    const placed: ItemOption[] = [];
    for (let i = 0; i < OPTION_COUNT; i++) {
        const { id = 0, value = 0, param = 0 } = options.at(i) ?? {};
        placed[i + 1] = { index: id, value, param };
    }
    return placed;
}

function toEntry(item: RecordedItem, listId: number): ReplayItem {
    const [card1, card2, card3, card4] = item.cards;
    // A recorded quantity of 0 counts as one item. The result replaces the qty that the spread
    // below brings in.
    const count = Math.max(item.qty, 1);
    return {
        ...item,
        qty: count,
        index: item.slotIndex + FIRST_INDEX,
        ITID: item.itemId,
        count,
        type: guessType(item, listId),
        IsIdentified: true,
        IsDamaged: false,
        PlaceETCTab: 0,
        location: item.WearState,
        RefiningLevel: item.refine,
        enchantgrade: item.grade,
        slot: { card1, card2, card3, card4 },
        Options: placeOptions(item),
        HireExpireDate: 0,
        bindOnEquipType: 0,
        wItemSpriteNumber: 0,
    };
}

function readList({ id, data }: ReplayRecord): ReplayItem[] {
    if (data.length === 0) return [];
    // The first length that fits wins, so the longer one has precedence when both are possible.
    const stride = STRIDES.find((tried) => fits(data, tried));
    if (!stride) {
        console.warn(
            `[ReplayParser] Unrecognized item record layout in chunk ${id} (${data.length} bytes), items skipped`,
        );
        return [];
    }
    // The choice between tagged and fixed is made for each record, not for the whole list. Records
    // without a positive item id are dropped afterwards, so empty places don't reach the windows.
    return cutEntries(data, stride, (view, bytes) => readTagged(view, bytes) ?? readFixed(view, bytes))
        .filter(({ itemId }) => itemId > 0)
        .map((item) => toEntry(item, id));
}

export function readItemLists({ exists, records }: ContainerView): ReplayItemLists {
    const carried = { inventory: [], cart: [], equipped: [], equippedCostume: [] };
    // Without a container only the four basic lists exist, and the other three stay undefined.
    if (!exists) return carried;
    const lists: Required<ReplayItemLists> = { ...carried, cartMirror: [], storage: [], guildStorage: [] };
    for (const record of records) {
        const name = LIST_NAMES[record.id];
        if (!name) continue;
        // Must be determined before the loop: the loop itself adds to the cart, so a test inside
        // it would stop after the first item.
        const fillsCart = name === 'cartMirror' && lists.cart.length === 0;
        for (const item of readList(record)) {
            lists[name].push(item);
            // A copy, so that a change to an item in the cart doesn't show up in the mirror list.
            if (fillsCart) lists.cart.push(structuredClone(item));
        }
    }
    return lists;
}
