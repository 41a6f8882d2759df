/*
 * Declares the packets that list, add, move and remove items in the storage and the cart, along
 * with the storage password and the choice of a cart. Lists reuse the records of `itemRecords`,
 * one version for each form of the packet. The replies for added or deleted items use the same
 * reading functions for storage and cart, so a change to one of these functions affects both.
 * Those functions must read as many bytes as the declared sizes leave after the packet id.
 */
import { i16, i32, secret, str, u8 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import {
    EQUIPITEM_INFO_V1,
    EQUIPITEM_INFO_V2,
    EQUIPITEM_INFO_V3,
    EQUIPITEM_INFO_V4,
    EQUIPITEM_INFO_V5,
    gradedSize,
    NORMALITEM_INFO_V1,
    NORMALITEM_INFO_V2,
    NORMALITEM_INFO_V3,
    NORMALITEM_INFO_V4,
    readOptions,
    readSlot,
    readSlot32,
} from './itemRecords';

/**
 * Reads the same 57 bytes as `EQUIPITEM_INFO_V5` and only renames the option count to `isOption`.
 * The cart's list uses the record directly and keeps `nRandomOptionCnt`, so code that handles both
 * lists meets two names.
 */
const STORED_EQUIPMENT = record((r) => {
    const { nRandomOptionCnt, ...item } = EQUIPITEM_INFO_V5.read(r);
    return { ...item, isOption: nRandomOptionCnt };
});

/**
 * Takes 2 + 4 = 6 bytes, which with the packet id gives the 8 bytes of both delete replies.
 */
const readMove = (r: PacketReader) => ({ index: r.i16(), count: r.i32() });

/**
 * Takes 19 bytes with 16-bit ids, or 21 with the packet id. The item id and four cards add 5 * 2
 * bytes when they become wider, hence 31.
 */
const readAddedItem = (r: PacketReader) => ({
    index: r.i16(),
    count: r.i32(),
    ITID: r.itemId(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
});

/**
 * Differs from `readAddedItem` by the `type` byte after the item id, which makes the packets 22
 * and 32 bytes long. The byte stands in the middle, so the older function can't simply be extended
 * by a spread.
 */
const readAddedItem2 = (r: PacketReader) => ({
    index: r.i16(),
    count: r.i32(),
    ITID: r.itemId(),
    type: r.u8(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
});

/**
 * The options follow all the older fields, so the spread must come first. They add 5 * 5 bytes: 22
 * + 25 = 47, and 32 + 25 = 57.
 */
const readAddedItem3 = (r: PacketReader) => ({ ...readAddedItem2(r), Options: readOptions(r) });

/**
 * Ids are always 32 bits wide here, and the refining level comes after the options. Up to that
 * level the packet has 57 bytes, its id included. A size of 58 leaves one byte for the grade;
 * between the dates in `gradedSize` the size is 57, nothing remains, and the result has no `grade`
 * property.
 */
const readAddedItem4 = (r: PacketReader) => ({
    index: r.i16(),
    count: r.i32(),
    ITID: r.u32(),
    type: r.u8(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    slot: readSlot32(r),
    Options: readOptions(r),
    RefiningLevel: r.u8(),
    ...(r.remaining > 0 && { grade: r.u8() }),
});

/**
 * The body shared by all six requests that move items between body, storage and cart: an index of
 * 2 bytes and a count of 4.
 */
const move = { index: i16, count: i32 };

/**
 * Passwords are wrapped in `secret`, so that `withoutSecrets` masks them for logs. Each takes 16
 * bytes whatever its length, which gives a packet of 2 + 2 + 16 + 16 = 36 bytes.
 */
export const CZ = {
    MOVE_ITEM_FROM_BODY_TO_STORE: datedRequest(move, 0x0364),
    MOVE_ITEM_FROM_STORE_TO_BODY: datedRequest(move, 0x0365),
    CLOSE_STORE: datedRequest({}),
    MOVE_ITEM_FROM_BODY_TO_CART: request(0x0126, move),
    MOVE_ITEM_FROM_CART_TO_BODY: request(0x0127, move),
    MOVE_ITEM_FROM_STORE_TO_CART: request(0x0128, move),
    MOVE_ITEM_FROM_CART_TO_STORE: request(0x0129, move),
    REQ_CARTOFF: request(0x012a, {}),
    REQ_CHANGECART: request(0x01af, { num: i16 }),
    SELECTCART: request(0x0980, { identity: i32, type: u8 }),
    ACK_STORE_PASSWORD: datedRequest({ Type: i16, Password: secret(str(16)), NewPassword: secret(str(16)) }, 0x023b),
};

/**
 * The oldest lists return their items as `itemInfo`, the later ones as `ItemInfo`, and handlers
 * depend on the exact spelling. Where a storage has a name, its 24 bytes must be read before the
 * list; otherwise they would be counted and read as items. The cart's lists have no such name.
 */
export const ZC = {
    STORE_NORMAL_ITEMLIST: reply(0x00a5, -1, (r) => ({ itemInfo: r.list(NORMALITEM_INFO_V1) })),
    STORE_NORMAL_ITEMLIST2: reply(0x01f0, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V2) })),
    STORE_NORMAL_ITEMLIST3: reply(0x02ea, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V3) })),
    STORE_NORMAL_ITEMLIST4: reply(0x0995, -1, (r) => ({ Name: r.str(24), ItemInfo: r.list(NORMALITEM_INFO_V4) })),
    STORE_EQUIPMENT_ITEMLIST: reply(0x00a6, -1, (r) => ({ itemInfo: r.list(EQUIPITEM_INFO_V1) })),
    STORE_EQUIPMENT_ITEMLIST2: reply(0x0296, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V2) })),
    STORE_EQUIPMENT_ITEMLIST3: reply(0x02d1, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V3) })),
    STORE_EQUIPMENT_ITEMLIST4: reply(0x0996, -1, (r) => ({ Name: r.str(24), ItemInfo: r.list(EQUIPITEM_INFO_V4) })),
    STORE_EQUIPMENT_ITEMLIST5: reply(0x0a10, -1, (r) => ({ Name: r.str(24), ItemInfo: r.list(STORED_EQUIPMENT) })),
    CART_NORMAL_ITEMLIST: reply(0x0123, -1, (r) => ({ itemInfo: r.list(NORMALITEM_INFO_V1) })),
    CART_NORMAL_ITEMLIST2: reply(0x01ef, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V2) })),
    CART_NORMAL_ITEMLIST3: reply(0x02e9, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V3) })),
    CART_NORMAL_ITEMLIST4: reply(0x0993, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V4) })),
    CART_EQUIPMENT_ITEMLIST: reply(0x0122, -1, (r) => ({ itemInfo: r.list(EQUIPITEM_INFO_V1) })),
    CART_EQUIPMENT_ITEMLIST2: reply(0x0297, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V2) })),
    CART_EQUIPMENT_ITEMLIST3: reply(0x02d2, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V3) })),
    CART_EQUIPMENT_ITEMLIST4: reply(0x0994, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V4) })),
    CART_EQUIPMENT_ITEMLIST5: reply(0x0a0f, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V5) })),

    ADD_ITEM_TO_STORE: reply(0x00f4, { 0: 21, 20_181_121: 31 }, readAddedItem),
    ADD_ITEM_TO_CART: reply(0x0124, { 0: 21, 20_181_121: 31 }, readAddedItem),
    ADD_ITEM_TO_STORE2: reply(0x01c4, { 0: 22, 20_181_121: 32 }, readAddedItem2),
    ADD_ITEM_TO_CART2: reply(0x01c5, { 0: 22, 20_181_121: 32 }, readAddedItem2),
    ADD_ITEM_TO_STORE3: reply(0x0a0a, { 0: 47, 20_181_121: 57 }, readAddedItem3),
    ADD_ITEM_TO_CART3: reply(0x0a0b, { 0: 47, 20_181_121: 57 }, readAddedItem3),
    ADD_ITEM_TO_STORE4: reply(0x0b44, gradedSize(58), readAddedItem4),
    ADD_ITEM_TO_CART4: reply(0x0b45, gradedSize(58), readAddedItem4),

    DELETE_ITEM_FROM_STORE: reply(0x00f6, 8, readMove),
    DELETE_ITEM_FROM_CART: reply(0x0125, 8, readMove),
    NOTIFY_STOREITEM_COUNTINFO: reply(0x00f2, 6, (r) => ({ curCount: r.i16(), maxCount: r.i16() })),
    NOTIFY_CARTITEM_COUNTINFO: reply(0x0121, 14, (r) => ({
        curCount: r.i16(),
        maxCount: r.i16(),
        curWeight: r.i32(),
        maxWeight: r.i32(),
    })),
    CLOSE_STORE: reply(0x00f8, 2),
    CARTOFF: reply(0x012b, 2),
    ACK_ADDITEM_TO_CART: reply(0x012c, 3, (r) => ({ result: r.u8() })),
    REQ_STORE_PASSWORD: reply(0x023a, 4, (r) => ({ Info: r.i16() })),
    RESULT_STORE_PASSWORD: reply(0x023c, 6, (r) => ({ Result: r.i16(), ErrorCount: r.i16() })),
    SELECTCART: reply(0x097f, -1, (r) => ({ identity: r.i32(), typeList: r.list(u8) })),
};
