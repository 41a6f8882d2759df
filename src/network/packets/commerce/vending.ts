/*
 * Describes the packets of player shops, buying stores, the store search and store assistants.
 * Record readers at the top parse one list entry each, and the ZC replies combine them with the
 * fields before the list. Values are taken in the order of the properties, so that order is the
 * layout of the packet. Conditions on the client date stand inside the readers and are therefore
 * decided when a packet is read, not when the module loads. CZ holds the requests, of which the
 * store search alone needs its own builder.
 */
import type { DatedRequest } from '../../../core/state/PACKETVER';
import { readOptions, readSlot, readSlot16, readSlot32 } from '../items/itemRecords';
import { group, i16, i32, itemId, list, str, u8, u16, u32, type ValuesOf } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, datedRequest, layoutOf, request } from '../layout/request';
import { since } from '../layout/since';

/**
 * Requests, shop signs and search results all use this width, so a change here moves the fields
 * after the name in each of them.
 */
const NAME_BYTES = 80;
/**
 * Third element of an assistant's PosDir, because its packet has two coordinates but no direction.
 */
const SOUTH = 4;

const readState = (r: PacketReader) => ({ IsIdentified: r.u8(), IsDamaged: r.u8() });

/**
 * Ids keep two bytes here whatever the client date, so a record has 22 bytes.
 */
const SHOP_ITEM = record((r) => ({
    price: r.i32(),
    count: r.i16(),
    index: r.i16(),
    type: r.u8(),
    ITID: r.u16(),
    ...readState(r),
    RefiningLevel: r.u8(),
    slot: readSlot16(r),
}));

/**
 * The record grows with the client date: 22 bytes at first, 47 with options from 20150226, 53 with
 * location and sprite from 20160921, 63 when ids widen at 20181121 and 64 with the grade from
 * 20200723. A wrong condition would shift every later item in the list, since nothing separates
 * the records.
 */
const SHOP_ITEM2 = record((r) => ({
    price: r.i32(),
    count: r.i16(),
    index: r.i16(),
    type: r.u8(),
    ITID: r.itemId(),
    ...readState(r),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
    ...(since(20_150_226) && { Options: readOptions(r) }),
    ...(since(20_160_921) && { location: r.u32(), viewSprite: r.u16() }),
    ...(since(20_200_723) && { grade: r.u8() }),
}));

/**
 * Ids have four bytes at any date, and the refining level comes after the sprite instead of before
 * the slot. A record has 64 bytes, as many as the newest SHOP_ITEM2, but the two orders are not
 * interchangeable.
 */
const SHOP_ITEM3 = record((r) => ({
    price: r.i32(),
    count: r.i16(),
    index: r.i16(),
    type: r.u8(),
    ITID: r.u32(),
    ...readState(r),
    slot: readSlot32(r),
    Options: readOptions(r),
    location: r.u32(),
    viewSprite: r.u16(),
    RefiningLevel: r.u8(),
    grade: r.u8(),
}));

/** An item in the player's own shop. Here its index comes before its amount. */
const OWN_ITEM = record((r) => ({
    price: r.i32(),
    index: r.i16(),
    count: r.i16(),
    type: r.u8(),
    ITID: r.u16(),
    ...readState(r),
    RefiningLevel: r.u8(),
    slot: readSlot16(r),
    ...(since(20_150_226) && { Options: readOptions(r) }),
}));

/**
 * Has the index before the count like OWN_ITEM, but four-byte ids, and the refining level and
 * grade after the options. Unlike SHOP_ITEM3 it has no location or sprite, which makes 58 bytes.
 */
const OWN_ITEM2 = record((r) => ({
    price: r.i32(),
    index: r.i16(),
    count: r.i16(),
    type: r.u8(),
    ITID: r.u32(),
    ...readState(r),
    slot: readSlot32(r),
    Options: readOptions(r),
    RefiningLevel: r.u8(),
    grade: r.u8(),
}));

/**
 * Takes 9 bytes, or 11 once item ids have four. The packet gives no index, so
 * MYITEMLIST_BUYING_STORE numbers the items by their place in the list, from 0; the list of
 * another player's store stays without numbers.
 */
const WANTED_ITEM = record((r) => ({ price: r.i32(), count: r.i16(), type: r.u8(), ITID: r.itemId() }));

/**
 * One search result of 106 bytes, 80 of them the shop's name. The item id has two bytes at any
 * date, and what readSlot16 returns is spread into the result itself instead of standing under a
 * slot property.
 */
const FOUND_ITEM = record((r) => ({
    SSI_ID: r.u32(),
    AID: r.u32(),
    StoreName: r.str(NAME_BYTES),
    ITID: r.u16(),
    ItemType: r.u8(),
    price: r.i32(),
    count: r.u16(),
    RefiningLevel: r.u8(),
    ...readSlot16(r),
}));

const readMaker = (r: PacketReader) => ({ makerAID: r.u32() });
/**
 * Used for shops and buying stores alike: 4 bytes of id and 80 of name, with the packet id, give
 * the 86 that both replies declare.
 */
const readSign = (r: PacketReader) => ({ makerAID: r.u32(), storeName: r.str(NAME_BYTES) });

/**
 * Reads a shop's assistant. It is drawn like a character that stands still, so it gets the fields that its packet
 * lacks.
 */
const readAssistant = (r: PacketReader) => ({
    objecttype: 0,
    speed: 0,
    bodyState: 0,
    healthState: 0,
    effectState: 0,
    headDir: 0,
    GUID: 0,
    GEmblemVer: 0,
    honor: 0,
    virtue: 0,
    isPKModeON: 0,
    xSize: 0,
    ySize: 0,
    state: 0,
    clevel: 0,
    GID: r.u32(),
    job: r.i16(),
    unknown: r.i16(),
    PosDir: [r.i16(), r.i16(), SOUTH],
    sex: r.u8(),
    head: r.i16(),
    weapon: r.itemId(),
    shield: r.itemId(),
    accessory: r.i16(),
    accessory2: r.i16(),
    accessory3: r.i16(),
    headpalette: r.i16(),
    bodypalette: r.i16(),
    Robe: r.i16(),
    name: r.str(24),
});

/**
 * When buying, the count comes before the index; the lists that open a shop have them the other
 * way round.
 */
const purchase = list(group({ count: i16, index: i16 }));

/**
 * What a caller fills in for a search. The two counts are left out because buildSearch derives
 * them from the lists.
 */
const search = { StoreType: u8, maxPrice: u32, minPrice: u32, ItemIDList: list(u16), CardIDList: list(u16) };
/**
 * The order in which a search is sent. Both counts must precede both lists, since the ids follow
 * each other without a separator: with counts 2 and 1, the first two ids are items and the third
 * is a card.
 */
const searchLayout = {
    StoreType: u8,
    maxPrice: u32,
    minPrice: u32,
    itemCount: u8,
    cardCount: u8,
    ItemIDList: search.ItemIDList,
    CardIDList: search.CardIDList,
};

/**
 * Builds the search by hand because its counts are not among the request's own values. Deriving
 * them from the list lengths here means that they cannot disagree with the lists; an empty list
 * gives the count 0.
 */
function buildSearch(values: ValuesOf<typeof search> & DatedRequest) {
    // Only the id is taken from the registered layout; the fields come from searchLayout.
    const [, id] = layoutOf(values);
    const { ItemIDList, CardIDList } = values;
    return buildPacket(id, searchLayout, { ...values, itemCount: ItemIDList.length, cardCount: CardIDList.length });
}

/**
 * Property names must match when a list is filled: the price of an item is Price in REQ_OPENSTORE
 * but price in REQ_OPENSTORE2. Fixed requests have one id, while the dated ones can get theirs
 * through PACKETVER, as can the search.
 */
export const CZ = {
    REQ_OPENSTORE: request(0x012f, {
        storeName: str(NAME_BYTES),
        storeList: list(group({ index: i16, count: i16, Price: i32 })),
    }),
    REQ_OPENSTORE2: request(0x01b2, {
        storeName: str(NAME_BYTES),
        result: u8,
        storeList: list(group({ index: i16, count: i16, price: i32 })),
    }),
    REQ_CLOSESTORE: request(0x012e, {}),
    REQ_BUY_FROMMC: request(0x0130, { AID: u32 }),
    PC_PURCHASE_ITEMLIST_FROMMC: request(0x0134, { AID: u32, itemList: purchase }),
    PC_PURCHASE_ITEMLIST_FROMMC2: request(0x0801, { AID: u32, UniqueID: u32, itemList: purchase }),

    REQ_OPEN_BUYING_STORE: datedRequest(
        {
            LimitZeny: u32,
            result: u8,
            storeName: str(NAME_BYTES),
            storeList: list(group({ ITID: itemId, count: i16, price: i32 })),
        },
        0x0811,
    ),
    REQ_CLOSE_BUYING_STORE: datedRequest({}, 0x0815),
    REQ_CLICK_TO_BUYING_STORE: datedRequest({ makerAID: u32 }, 0x0817),
    REQ_TRADE_BUYING_STORE: datedRequest(
        { AID: u32, UniqueID: u32, itemList: list(group({ index: u16, ITID: u16, count: i16 })) },
        0x0819,
    ),

    SEARCH_STORE_INFO: customRequest(search, buildSearch, 0x0835),
    SEARCH_STORE_INFO_NEXT_PAGE: datedRequest({}, 0x0838),
    CLOSE_SEARCH_STORE_INFO: datedRequest({}),
    SSILIST_ITEM_CLICK: datedRequest({ AID: u32, SSI_ID: u32, ITID: u16 }),
};

/**
 * A size of -1 marks a packet of variable length. Its list comes last, because r.list goes on to
 * the end of the packet and ignores an incomplete record there. Where the size is keyed by date,
 * the difference comes from item ids: UPDATE_ITEM_FROM_BUYING_STORE has one and grows by 2, and an
 * assistant has two, weapon and shield, and grows by 4.
 */
export const ZC = {
    OPENSTORE: reply(0x012d, 4, (r) => ({ itemcount: r.i16() })),
    ACK_OPENSTORE2: reply(0x0a28, 3, (r) => ({ result: r.u8() })),
    STORE_ENTRY: reply(0x0131, 86, readSign),
    DISAPPEAR_ENTRY: reply(0x0132, 6, readMaker),
    PC_PURCHASE_ITEMLIST_FROMMC: reply(0x0133, -1, (r) => ({ AID: r.u32(), itemList: r.list(SHOP_ITEM) })),
    PC_PURCHASE_ITEMLIST_FROMMC2: reply(0x0800, -1, (r) => ({
        AID: r.u32(),
        UniqueID: r.u32(),
        itemList: r.list(SHOP_ITEM2),
    })),
    PC_PURCHASE_ITEMLIST_FROMMC3: reply(0x0b3d, -1, (r) => ({
        AID: r.u32(),
        UniqueID: r.u32(),
        itemList: r.list(SHOP_ITEM3),
    })),
    PC_PURCHASE_RESULT_FROMMC: reply(0x0135, 7, (r) => ({ index: r.i16(), curcount: r.i16(), result: r.u8() })),
    PC_PURCHASE_MYITEMLIST: reply(0x0136, -1, (r) => ({ AID: r.u32(), itemList: r.list(OWN_ITEM) })),
    PC_PURCHASE_MYITEMLIST2: reply(0x0b40, -1, (r) => ({ AID: r.u32(), itemList: r.list(OWN_ITEM2) })),
    DELETEITEM_FROM_MCSTORE: reply(0x0137, 6, (r) => ({ index: r.i16(), count: r.i16() })),
    DELETEITEM_FROM_MCSTORE2: reply(0x09e5, 18, (r) => ({
        index: r.i16(),
        count: r.i16(),
        CID: r.u32(),
        date: r.u32(),
        zeny: r.u32(),
    })),

    OPEN_BUYING_STORE: reply(0x0810, 3, (r) => ({ itemcount: r.u8() })),
    FAILED_OPEN_BUYING_STORE_TO_BUYER: reply(0x0812, 8, (r) => ({ Result: r.i16(), total_weight: r.i32() })),
    MYITEMLIST_BUYING_STORE: reply(0x0813, -1, (r) => ({
        AID: r.u32(),
        limitZeny: r.i32(),
        itemList: r.list(WANTED_ITEM).map((item, index) => ({ ...item, index })),
    })),
    BUYING_STORE_ENTRY: reply(0x0814, 86, readSign),
    DISAPPEAR_BUYING_STORE_ENTRY: reply(0x0816, 6, readMaker),
    ACK_ITEMLIST_BUYING_STORE: reply(0x0818, -1, (r) => ({
        AID: r.u32(),
        UniqueID: r.u32(),
        limitZeny: r.i32(),
        itemList: r.list(WANTED_ITEM),
    })),
    FAILED_TRADE_BUYING_STORE_TO_BUYER: reply(0x081a, 4, (r) => ({ Result: r.i16() })),
    UPDATE_ITEM_FROM_BUYING_STORE: reply(0x081b, { 0: 10, 20_181_121: 12 }, (r) => ({
        ITID: r.itemId(),
        count: r.i16(),
        limitZeny: r.i32(),
    })),
    ITEM_DELETE_BUYING_STORE: reply(0x081c, 10, (r) => ({ index: r.i16(), count: r.i16(), zeny: r.i32() })),
    FAILED_TRADE_BUYING_STORE_TO_SELLER: reply(0x0824, { 0: 6, 20_181_121: 8 }, (r) => ({
        Result: r.i16(),
        ITID: r.itemId(),
    })),

    OPEN_SEARCH_STORE_INFO: reply(0x083a, 5, (r) => ({ openType: r.i16(), SearchCntMax: r.u8() })),
    SEARCH_STORE_INFO_ACK: reply(0x0836, -1, (r) => ({
        IsFirstPage: r.u8(),
        IsNexPage: r.u8(),
        RemainedSearchCnt: r.u8(),
        SSI_List: r.list(FOUND_ITEM),
    })),
    SEARCH_STORE_INFO_FAILED: reply(0x0837, 3, (r) => ({ Reason: r.u8() })),
    SSILIST_ITEM_CLICK_ACK: reply(0x083d, 6, (r) => ({ x: r.i16(), y: r.i16() })),

    STORE_ASSISTANT_ENTRY: reply(0x0a89, { 0: 57, 20_181_121: 61 }, readAssistant),
    STORE_ASSISTANT_ENTRY_V2: reply(0x0b05, { 0: 59, 20_181_121: 63 }, (r) => ({
        ...readAssistant(r),
        unknown2: r.i16(),
    })),
    STORE_ASSISTANT_DISAPPEAR: reply(0x0a8a, 6, (r) => ({
        GID: r.u32(),
        type: 0, // means "out of sight"
    })),
};
