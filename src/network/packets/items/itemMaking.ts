/*
 * Declares the requests and replies for identifying, composing, making and combining items. A
 * request maps field names to wire types, while a reply joins an id and a size to a function that
 * takes the fields from a `PacketReader`. Ids that go through `itemId` get their width from the
 * client date when they are read, so one declaration serves both widths.
 */
import { array, group, i16, itemId, list, u16, u32 } from '../layout/fields';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { since } from '../layout/since';

const ALSO_INCOMING = { alsoIncoming: true };

const ITEM_ID = record((r) => r.itemId());
/**
 * An entry has four ids, so it takes 8 bytes when they are 16 bits wide and 16 bytes when they are
 * 32. `r.list` divides the remaining bytes by this size, so a wrong width would also give a wrong
 * number of entries.
 */
const MAKABLE_ITEM = record((r) => ({ ITID: r.itemId(), material_ID: r.times(3, ITEM_ID) }));
const ARROW_ITEM = record((r) => ({ index: r.itemId() }));
/**
 * The id can have a fixed width, since this record is read only from 20211103 on, when ids are
 * already 32 bits wide.
 */
const COOKABLE_ITEM = record((r) => ({ itemId: r.u32() }));

const material = group({ index: i16, count: i16 });

export const CZ = {
    REQ_ITEMIDENTIFY: request(0x0178, { index: i16 }),
    REQ_ITEMCOMPOSITION_LIST: request(0x017a, { cardIndex: i16 }),
    REQ_ITEMCOMPOSITION: request(0x017c, { cardIndex: i16, equipIndex: i16 }),

    REQMAKINGITEM: request(0x018e, { itemList: group({ ITID: itemId, material_ID: array(3, itemId) }) }, ALSO_INCOMING),
    REQ_MAKINGITEM: request(0x025b, { mkType: i16, id: itemId }),
    REQ_MAKINGARROW: request(0x01ae, { id: itemId }, ALSO_INCOMING),

    REQ_RANDOM_COMBINE_ITEM: request(0x0a4f, { itemId, items: list(material) }, ALSO_INCOMING),
    RANDOM_COMBINE_ITEM_UI_CLOSE: request(0x0a70, {}, ALSO_INCOMING),

    ITEMLISTWIN_RES: datedRequest({ Type: u32, Action: u32, MaterialList: list(material) }, 0x07e4),
};

/**
 * Sizes include the two bytes of the packet id: `ACK_REQMAKINGITEM` has 2 + 2 + 2 = 6 bytes, or 8
 * with a wide id. Replies with -1 instead end in a list that takes the rest of the packet.
 */
export const ZC = {
    ITEMIDENTIFY_LIST: reply(0x0177, -1, (r) => ({ ITIDList: r.list(u16) })),
    ACK_ITEMIDENTIFY: reply(0x0179, 5, (r) => ({ index: r.i16(), result: r.u8() })),
    ITEMCOMPOSITION_LIST: reply(0x017b, -1, (r) => ({ ITIDList: r.list(u16) })),
    ACK_ITEMCOMPOSITION: reply(0x017d, 7, (r) => ({ equipIndex: r.i16(), cardIndex: r.i16(), result: r.u8() })),

    MAKABLEITEMLIST: reply(0x018d, -1, (r) => ({ itemList: r.list(MAKABLE_ITEM) })),
    ACK_REQMAKINGITEM: reply(0x018f, { 0: 6, 20_181_121: 8 }, (r) => ({ result: r.i16(), ITID: r.itemId() })),
    // In the older form, the first entry of `idList` is no item but the kind of making.
    MAKINGITEM_LIST: reply(0x025a, -1, (r) =>
        since(20_211_103) ? { makeItem: r.i16(), items: r.list(COOKABLE_ITEM) } : { idList: r.list(ITEM_ID) },
    ),
    MAKINGARROW_LIST: reply(0x01ad, -1, (r) => ({ arrowList: r.list(ARROW_ITEM) })),

    RANDOM_COMBINE_ITEM_UI_OPEN: reply(0x0a4e, { 0: 4, 20_181_121: 6 }, (r) => ({ itemId: r.itemId() })),
    ACK_RANDOM_COMBINE_ITEM: reply(0x0a50, 4, (r) => ({ result: r.i16() })),

    ITEMLISTWIN_OPEN: reply(0x07e3, 6, (r) => ({ Type: r.i32() })),
};
