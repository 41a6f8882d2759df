/*
 * Defines the packets of the cash shops, from opening a shop and listing its items to buying and
 * the password. Layouts vary in three ways: by client date, by the length of what arrived, and by
 * builders that turn the values of a purchase into the form that the client date asks for. Callers
 * fill in the same properties for a purchase at any date, and the builders add the number of items
 * themselves.
 */
import type { DatedRequest } from '../../../core/state/PACKETVER';
import { byDate, group, i16, itemId, list, secret, str, u16, u32, type ValuesOf } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, datedRequest, layoutOf, request } from '../layout/request';
import { since } from '../layout/since';

const ALSO_INCOMING = { alsoIncoming: true };

/**
 * Takes 4 + 4 + 1 bytes and the item id, which has two or four bytes depending on the client date:
 * 11 or 13 in all.
 */
const readItem = (r: PacketReader) => ({
    price: r.i32(),
    discountprice: r.i32(),
    type: r.u8(),
    ITID: r.itemId(),
});

const ITEM = record(readItem);
/**
 * The look adds 2 + 4 + 1 = 7 bytes. `unused` must be read too, or the next item would start one
 * byte early.
 */
const ITEM_WITH_LOOK = record((r) => ({
    ...readItem(r),
    viewSprite: r.u16(),
    location: r.i32(),
    unused: r.u8(),
}));

/**
 * Here the id keeps two bytes at any client date, so `ITEM` can't stand in for this record.
 */
const SIMPLE_ITEM = record((r) => ({ price: r.i32(), discountprice: r.i32(), type: r.u8(), ITID: r.u16() }));
/**
 * These ids have a date of their own for becoming wider, so `r.itemId()` wouldn't fit. An item
 * grows from 6 to 8 bytes.
 */
const SCHEDULED_ITEM = record((r) => ({ itemId: since(20_180_704) ? r.u32() : r.u16(), price: r.u32() }));

function readPointShop(r: PacketReader) {
    // The points have to be read first, since `remaining` below must count just the items.
    const points = { KafraPoint: r.u32(), CashPoint: r.u32() };
    // Items come in two forms, of which one also says how the item looks. The client date doesn't tell which, but the
    // length does.
    const hasLooks = r.remaining % ITEM.size !== 0 && r.remaining % ITEM_WITH_LOOK.size === 0;
    // A length that fits both forms, such as 260 = 20 × 13 = 13 × 20, is read as plain items, and
    // so is an empty list.
    return { ...points, itemList: hasLooks ? r.list(ITEM_WITH_LOOK) : r.list(ITEM) };
}

/**
 * Cash points come first here, but second in the replies of the point shop. With the id this gives
 * 10 bytes, or 14 if `tab` follows.
 */
const readPoints = (r: PacketReader) => ({ cashPoints: r.u32(), kafraPoints: r.u32() });
const readOpened = (r: PacketReader) => ({ ...readPoints(r), tab: r.u32() });

/**
 * The values that a caller fills in, not the bytes sent. The two layouts below pick from them, and
 * the price goes out in the single purchase alone.
 */
const pointPurchase = { kafrapts: u32, list: list(group({ ITID: itemId, count: i16, price: i16 })) };
const pointPurchaseLayout = { kafrapts: u32, count: u16, list: list(group({ count: i16, ITID: itemId })) };
const singlePurchaseLayout = { ITID: u16, count: i16, price: byDate(20_070_711, i16) };

/** Builds the purchase. Older clients can buy only one kind of item at a time. */
function buildPointPurchase(values: ValuesOf<typeof pointPurchase> & DatedRequest) {
    // The id and the size come from what is registered for the client date. The size is needed for
    // the single purchase, which is filled up to it with zeros.
    const [, id, size] = layoutOf(values);
    if (since(20_100_803)) return buildPacket(id, pointPurchaseLayout, { ...values, count: values.list.length });
    // An empty list sends a purchase of zeros instead of failing, and items after the first are
    // left out.
    const [item = { ITID: 0, count: 0, price: 0 }] = values.list;
    return buildPacket(id, singlePurchaseLayout, item, size);
}

const purchase = { kafraPoints: u32, item_list: list(group({ itemId: u32, amount: u32, tab: i16 })) };

/**
 * `count` is put before the spread because it precedes the points in the packet.
 */
const buildPurchase = (values: ValuesOf<typeof purchase>) =>
    buildPacket(0x0848, { count: u16, ...purchase }, { ...values, count: values.item_list.length });

export const CZ = {
    PC_CASH_POINT_ITEMLIST: request(0x08c9, {}, ALSO_INCOMING),
    PC_BUY_CASH_POINT_ITEM: customRequest(pointPurchase, buildPointPurchase, 0x0288),

    OPEN_SIMPLE_CASHSHOP_ITEMLIST: request(0x035c, {}),
    SIMPLE_BUY_CASH_POINT_ITEM: request(0x0445, { ITID: u16, count: i16 }),
    CLOSE_SIMPLECASH_SHOP: request(0x044b, {}),
    SIMPLE_CASH_BTNSHOW: request(0x080c, {}),

    SE_CASHSHOP_OPEN1: datedRequest({ tab: u32 }, 0x0b6d),
    REQ_SE_CASH_TAB_CODE: request(0x0846, { tabid: u16 }, ALSO_INCOMING),
    SE_PC_BUY_CASHITEM_LIST: customRequest(purchase, buildPurchase, 0x0848),
    CASH_SHOP_CLOSE: request(0x084a, {}, ALSO_INCOMING),

    ACK_CASH_PASSWORD: request(0x02ab, { Type: i16, Password: secret(str(16)), NewPassword: secret(str(16)) }),
};

/**
 * Two replies contain an item id of changing width, so their sizes change at the same date:
 * `CASH_TIME_COUNTER` from 8 to 10 and `CASH_ITEM_DELETE` from 6 to 8.
 */
export const ZC = {
    PC_CASH_POINT_ITEMLIST: reply(0x0287, -1, readPointShop),
    PC_CASH_POINT_UPDATE: reply(0x0289, 12, (r) => ({ KafraPoint: r.u32(), CashPoint: r.u32(), Error: r.i16() })),
    CASH_TIME_COUNTER: reply(0x0298, { 0: 8, 20_181_121: 10 }, (r) => ({ ITID: r.itemId(), RemainSecond: r.u32() })),
    CASH_ITEM_DELETE: reply(0x0299, { 0: 6, 20_181_121: 8 }, (r) => ({ index: r.i16(), ITID: r.itemId() })),

    SIMPLE_CASHSHOP_POINT_ITEMLIST: reply(0x035d, -1, (r) => ({
        CashPoint: r.u32(),
        md_itemcount: r.i16(),
        md_itemSize: r.i16(),
        best_itemcount: r.i16(),
        best_itemsize: r.i16(),
        ItemList: r.list(SIMPLE_ITEM),
    })),
    SIMPLE_CASH_POINT_ITEMLIST: reply(0x0444, -1, (r) => ({ CashPoint: r.u32(), ItemList: r.list(SIMPLE_ITEM) })),
    SIMPLE_CASH_BTNSHOW: reply(0x080d, 3, (r) => ({ show: r.u8() })),

    SE_CASHSHOP_OPEN: reply(0x0b6e, 14, readOpened),
    SE_CASHSHOP_OPEN2: reply(0x0a2b, 14, readOpened),
    SE_CASHSHOP_OPEN3: reply(0x0845, 10, readPoints),
    ACK_SE_CASH_ITEM_LIST2: reply(0x08c0, -1, (r) => ({
        len: r.u32(),
        openIdentity: r.u32(),
        itemcount: r.u16(),
    })),
    ACK_SCHEDULER_CASHITEM: reply(0x08ca, -1, (r) => ({
        count: r.u16(),
        tabNum: r.u16(),
        items: r.list(SCHEDULED_ITEM),
    })),
    SE_PC_BUY_CASHITEM_RESULT: reply(0x0849, 16, (r) => ({ itemId: r.u32(), result: r.u16(), ...readPoints(r) })),

    REQ_CASH_PASSWORD: reply(0x02aa, 4, (r) => ({ Info: r.i16() })),
    RESULT_CASH_PASSWORD: reply(0x02ac, 6, (r) => ({ Result: r.i16(), ErrorCount: r.i16() })),
};
