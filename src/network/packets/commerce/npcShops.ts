/*
 * Defines the packets of shops run by NPCs: dealers, markets, barter markets and a few smaller
 * dialogs. Most offers are records of equal size, so `r.list` can split the rest of a packet into
 * them. Offers in an expanded barter market vary in length because their currencies follow them,
 * so `readExpandedBarter` walks through them with its own loops. Item ids and looks depend on the
 * client date, which is asked when a packet is read or written.
 */
import { group, i16, i32, itemId, list, str, u8, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { request } from '../layout/request';
import { since } from '../layout/since';

const ALSO_INCOMING = { alsoIncoming: true };

/**
 * Takes 11 bytes, or 13 once item ids are wide.
 */
const DEALER_ITEM = record((r) => ({ price: r.i32(), discountprice: r.i32(), type: r.u8(), ITID: r.itemId() }));

/**
 * The id has four bytes at any client date, so an offer keeps its 19 bytes.
 */
const DEALER_ITEM2 = record((r) => ({
    ITID: r.u32(),
    price: r.i32(),
    discountprice: r.i32(),
    type: r.u8(),
    viewSprite: r.u16(),
    location: r.u32(),
}));

const SOLD_ITEM = record((r) => ({ index: r.i16(), price: r.i32(), overchargeprice: r.i32() }));

const readMarketItem = (r: PacketReader) => ({
    ITID: r.itemId(),
    type: r.u8(),
    price: r.u32(),
    qty: r.u32(),
    weight: r.u16(),
});

const MARKET_ITEM = record(readMarketItem);
/**
 * The location is appended to the shared part, so an offer grows from 13 to 17 bytes, or from 15
 * to 19 with wide ids.
 */
const MARKET_ITEM2 = record((r) => ({ ...readMarketItem(r), location: r.u32() }));
/**
 * The quantity has two bytes here but four in the offers. Both results of a purchase use this
 * record and differ in the width of `result`.
 */
const BOUGHT_MARKET_ITEM = record((r) => ({ ITID: r.itemId(), qty: r.u16(), price: r.u32() }));

/**
 * Before this date no bytes are read and zeros are filled in, so callers find both properties at
 * any date.
 */
const readLook = (r: PacketReader) =>
    since(20_210_203) ? { viewSprite: r.u16(), location: r.u32() } : { viewSprite: 0, location: 0 };

/**
 * Both ids change their width together: 21 bytes with narrow ids, 25 with wide ones and 31 with
 * the look.
 */
const BARTER_ITEM = record((r) => ({
    ITID: r.itemId(),
    type: r.u8(),
    amount: r.u32(),
    currencyITID: r.itemId(),
    currencyamount: r.u32(),
    weight: r.u32(),
    index: r.u32(),
    ...readLook(r),
}));

/** The first part of an item in an expanded barter market. The items that it costs follow. */
const EXPANDED_BARTER_ITEM = record((r) => ({
    ITID: r.itemId(),
    type: r.u16(),
    amount: r.u32(),
    weight: r.u32(),
    index: r.u32(),
    price: r.u32(),
    ...readLook(r),
    currency_count: r.u32(),
    RefiningLevel: since(20_250_402) ? r.u32() : 0,
}));

/**
 * Takes 10 bytes, or 12 with a wide id, and comes `currency_count` times after its offer.
 */
const BARTER_CURRENCY = record((r) => ({
    ITID: r.itemId(),
    refine_level: r.u16(),
    amount: r.u32(),
    type: r.u16(),
}));

/**
 * Adds the currencies to the fields of the offer, since they are read separately and not by the
 * record itself.
 */
type ExpandedBarterItem = ReturnType<typeof EXPANDED_BARTER_ITEM.read> & {
    currencyList: ReturnType<typeof BARTER_CURRENCY.read>[];
};

/**
 * Reads a market's offers. If the packet is cut short, the offers that did arrive are shown, and the fault is reported.
 */
function readExpandedBarter(r: PacketReader) {
    // The loop trusts this number just as far as there are bytes. Zero or a negative number gives
    // an empty list.
    const items_count = r.i32();
    const itemList: ExpandedBarterItem[] = [];
    while (itemList.length < items_count) {
        // Checked before reading, so that an offer is read whole or not at all.
        if (r.remaining < EXPANDED_BARTER_ITEM.size) {
            console.error('Attempted to read beyond packet bounds');
            break;
        }
        const item: ExpandedBarterItem = { ...EXPANDED_BARTER_ITEM.read(r), currencyList: [] };
        // The offer is added before its currencies are read, which keeps it in the list if they
        // are cut short.
        itemList.push(item);
        while (item.currencyList.length < item.currency_count) {
            // This `break` leaves the inner loop alone. What is left is then too short for an
            // offer as well, so the outer loop also stops, with its own error if more offers were
            // announced.
            if (r.remaining < BARTER_CURRENCY.size) {
                console.error('Attempted to read beyond packet bounds in currencies');
                break;
            }
            item.currencyList.push(BARTER_CURRENCY.read(r));
        }
    }
    // `items_count` stays as the server sent it and can exceed the length of `itemList`.
    return { items_count, itemList };
}

/**
 * An entry has 7 bytes here and 13 in `RATES32`. The totals before the list widen in the same way,
 * so the two packets can't share a reader.
 */
const RATES16 = record((r) => ({ type: r.i8(), exp: r.i16(), death: r.i16(), drop: r.i16() }));
const RATES32 = record((r) => ({ type: r.i8(), exp: r.i32(), death: r.i32(), drop: r.i32() }));

const readResult = (r: PacketReader) => ({ result: r.u8() });
const readEntryNumber = (r: PacketReader) => ({ esNo: r.i16() });

/**
 * Purchases are lists without a count, so the length of the packet tells how many items it has.
 * The order within an item differs between packets: the barter market sends the amount before
 * `shopIndex`, the expanded one after it.
 */
export const CZ = {
    ACK_SELECT_DEALTYPE: request(0x00c5, { NAID: u32, type: u8 }),
    PC_PURCHASE_ITEMLIST: request(0x00c8, { itemList: list(group({ count: i16, ITID: itemId })) }),
    PC_SELL_ITEMLIST: request(0x00c9, { itemList: list(group({ index: i16, count: i16 })) }),
    NPC_TRADE_QUIT: request(0x09d4, {}, ALSO_INCOMING),

    NPC_MARKET_PURCHASE: request(0x09d6, { itemList: list(group({ itemId, amount: i32 })) }, ALSO_INCOMING),
    NPC_MARKET_CLOSE: request(0x09d8, {}, ALSO_INCOMING),

    NPC_BARTER_MARKET_PURCHASE: request(
        0x0b0f,
        {
            itemList: list(group({ itemId, amount: u32, invIndex: u16, shopIndex: u32 })),
        },
        ALSO_INCOMING,
    ),
    NPC_BARTER_MARKET_CLOSE: request(0x0b12, {}, ALSO_INCOMING),
    NPC_EXPANDED_BARTER_MARKET_PURCHASE: request(
        0x0b57,
        {
            itemList: list(group({ itemId, shopIndex: u32, amount: u32 })),
        },
        ALSO_INCOMING,
    ),
    NPC_EXPANDED_BARTER_MARKET_CLOSE: request(0x0b58, {}, ALSO_INCOMING),

    ES_GET_LIST: request(0x07d1, {}),
    ES_CHOOSE: request(0x07d3, { esNo: i16 }),
    ES_CANCEL: request(0x07d4, { esNo: i16 }),

    DYNAMICNPC_CREATE_REQUEST: request(0x0a16, { name: str(24) }, ALSO_INCOMING),
};

/**
 * Fixed sizes count the id of two bytes: `ES_NOTI_MYINFO` has 2 + 2 + 54 = 58.
 * `PC_PURCHASE_RESULT` and `PC_SELL_RESULT` share one reader, as do `ES_READY` and `ES_GOTO`, so a
 * new field in either reader affects both packets.
 */
export const ZC = {
    SELECT_DEALTYPE: reply(0x00c4, 6, (r) => ({ NAID: r.u32() })),
    PC_PURCHASE_ITEMLIST: reply(0x00c6, -1, (r) => ({ itemList: r.list(DEALER_ITEM) })),
    PC_PURCHASE_ITEMLIST2: reply(0x0b77, -1, (r) => ({ itemList: r.list(DEALER_ITEM2) })),
    PC_SELL_ITEMLIST: reply(0x00c7, -1, (r) => ({ itemList: r.list(SOLD_ITEM) })),
    PC_PURCHASE_RESULT: reply(0x00ca, 3, readResult),
    PC_SELL_RESULT: reply(0x00cb, 3, readResult),

    NPC_MARKET_OPEN: reply(0x09d5, -1, (r) => ({ itemList: r.list(MARKET_ITEM) })),
    NPC_MARKET_OPEN2: reply(0x0b7a, -1, (r) => ({ itemList: r.list(MARKET_ITEM2) })),
    NPC_MARKET_PURCHASE_RESULT: reply(0x09d7, -1, (r) => ({ result: r.u8(), itemList: r.list(BOUGHT_MARKET_ITEM) })),
    NPC_MARKET_PURCHASE_RESULT2: reply(0x0b4e, -1, (r) => ({
        result: r.u16(),
        itemList: r.list(BOUGHT_MARKET_ITEM),
    })),

    NPC_BARTER_MARKET_ITEMINFO: reply(0x0b78, -1, (r) => ({ itemList: r.list(BARTER_ITEM) })),
    NPC_EXPANDED_BARTER_MARKET_ITEMINFO: reply(0x0b79, -1, readExpandedBarter),

    ES_RESULT: reply(0x07d0, 6, (r) => ({ esNo: r.i16(), esMsg: r.i16() })),
    ES_LIST: reply(0x07d2, -1, (r) => ({ Count: r.i16() })),
    ES_READY: reply(0x07d5, 4, readEntryNumber),
    ES_GOTO: reply(0x07d6, 4, readEntryNumber),
    ES_NOTI_MYINFO: reply(0x07e0, 58, (r) => ({ esNo: r.i16(), esname: r.str(54) })),

    PERSONAL_INFORMATION: reply(0x08cb, -1, (r) => ({
        total_exp: r.i16(),
        total_death: r.i16(),
        total_drop: r.i16(),
        info: r.list(RATES16),
    })),
    PERSONAL_INFORMATION2: reply(0x097b, -1, (r) => ({
        total_exp: r.i32(),
        total_death: r.i32(),
        total_drop: r.i32(),
        info: r.list(RATES32),
    })),

    DYNAMICNPC_CREATE_RESULT: reply(0x0a17, 6, (r) => ({ result: r.u32() })),
};
