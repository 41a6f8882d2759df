/*
 * Declares the packets for refining, repairing, grading, enchanting and reforming items. Replies
 * read their fields through a `PacketReader` and share the card and option readers of
 * `itemRecords`, so a change there alters packets here too. Property order in a reading function
 * is the byte order, because each property moves the reader's cursor when it is evaluated. The
 * repair request is the exception among the requests: it chooses its form from the registered
 * layout when it is built.
 */
import type { DatedRequest } from '../../../core/state/PACKETVER';
import { byDate, group, i8, i16, i32, itemId, u8, u16, u32, u64, type ValuesOf } from '../layout/fields';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { buildPacket, customRequest, layoutOf, request } from '../layout/request';
import { readOptions, readSlot, readSlot32 } from './itemRecords';

const ALSO_INCOMING = { alsoIncoming: true };
/** The size of the oldest repair request, which holds only the item's index. */
const INDEX_ONLY_REPAIR = 4;

/**
 * Takes 2 + 1 + 4 = 7 bytes, or 9 when item ids are 32 bits wide.
 */
const REFINING_MATERIAL = record((r) => ({ itemId: r.itemId(), chance: r.i8(), zeny: r.i32() }));

/**
 * Shared by the lists for repair and for weapon refining. Both the id and the cards follow the
 * client date, so an entry has 2 + 2 + 1 + 8 = 13 bytes or 2 + 4 + 1 + 16 = 23.
 */
const DAMAGED_ITEM = record((r) => ({
    index: r.i16(),
    ITID: r.itemId(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
}));

/**
 * Has the fields of `DAMAGED_ITEM`, but its ids are 32 bits wide at any client date, so an entry
 * always takes 23 bytes.
 */
const DAMAGED_ITEM2 = record((r) => ({
    index: r.i16(),
    ITID: r.u32(),
    RefiningLevel: r.u8(),
    slot: readSlot32(r),
}));

/**
 * Takes 4 * 4 + 1 = 17 bytes at any date. The flag at the end is a single byte without padding, so
 * the next entry starts right after it.
 */
const GRADING_MATERIAL = record((r) => ({
    itemId: r.i32(),
    amount: r.i32(),
    price: r.i32(),
    downgrade: r.i32(),
    breakable: r.i8(),
}));

/**
 * Cards in the repair request change their width on the same date as item ids: 32 bits since
 * 20181121, 16 bits before.
 */
const card = byDate(20_181_121, i32, i16);

/**
 * The full form of the repair request, in the order in which it is sent. With the packet id it has
 * 15 bytes while ids are 16 bits wide, and 25 after that.
 */
const repair = {
    index: i16,
    itemId,
    RefiningLevel: u8,
    slots: group({ card1: card, card2: card, card3: card, card4: card }),
};

export const CZ = {
    REFINING_SELECT_ITEM: request(0x0aa1, { index: i16 }, ALSO_INCOMING),
    REQ_REFINING: request(0x0aa3, { index: i16, itemId, blacksmithBlessing: i8 }, ALSO_INCOMING),
    CLOSE_REFINING_UI: request(0x0aa4, {}, ALSO_INCOMING),
    REQ_WEAPONREFINE: request(0x0222, { Index: i32 }, ALSO_INCOMING),
    REQ_ITEMREPAIR: customRequest(repair, (values: ValuesOf<typeof repair> & DatedRequest) => {
        // The layout registered for the current client date gives the id to send and the size that
        // decides between the two forms.
        const [, id, size] = layoutOf(values);
        // Any size above 4 selects all fields. The bytes sent can still differ from that size:
        // with 15 registered, wide ids make the packet 25 bytes long.
        if (size > INDEX_ONLY_REPAIR) return buildPacket(id, repair, values);
        // Just the index is passed on: 2 bytes of id and 2 of index give the 4 bytes of the oldest
        // form.
        return buildPacket(id, { index: i16 }, { index: values.index });
    }),

    GRADE_ENCHANT_SELECT_EQUIPMENT: request(0x0b59, { index: u16 }, ALSO_INCOMING),
    GRADE_ENCHANT_REQ: request(
        0x0b5b,
        { index: i16, material_index: i32, blessing_flag: i8, blessing_amount: i32, protect_flag: i8 },
        ALSO_INCOMING,
    ),
    GRADE_ENCHANT_CLOSE_UI: request(0x0b5c, {}, ALSO_INCOMING),

    REQUEST_RANDOM_ENCHANT: request(0x0b9b, { enchant_group: u64, index: i16 }),
    REQUEST_PERFECT_ENCHANT: request(0x0b9c, { enchant_group: u64, index: i16, ITID: u32 }),
    REQUEST_UPGRADE_ENCHANT: request(0x0b9d, { enchant_group: u64, index: i16, slot: i16 }),
    REQUEST_RESET_ENCHANT: request(0x0b9e, { enchant_group: u64, index: i16 }),
    CLOSE_UI_ENCHANT: request(0x0ba0, {}),

    ITEM_REFORM: request(0x0b91, { ITID: i32, index: i16 }, ALSO_INCOMING),
    CLOSE_REFORM_UI: request(0x0b90, {}, ALSO_INCOMING),

    REQ_RANDOM_UPGRADE_ITEM: request(0x0ab6, { itemId, item_index: u16 }, ALSO_INCOMING),
    RANDOM_UPGRADE_ITEM_UI_CLOSE: request(0x0ab5, {}, ALSO_INCOMING),
};

/**
 * Fixed sizes count the packet id, as in `ACK_WEAPONREFINE` with 2 + 4 + 2 = 8 bytes, or 10 with a
 * wide item id. Each list is read last, because `r.list` takes whatever is left.
 * `CHANGE_ITEM_OPTION` reads a grade only if bytes remain after the refining level; otherwise the
 * result has no `enchantgrade` property at all.
 */
export const ZC = {
    OPEN_REFINING_UI: reply(0x0aa0, 2),
    REFINING_MATERIAL_LIST: reply(0x0aa2, -1, (r) => ({
        itemIndex: r.i16(),
        blacksmithBlessing: r.i8(),
        MaterialInfo: r.list(REFINING_MATERIAL),
    })),
    ACK_ITEMREFINING: reply(0x0188, 8, (r) => ({ result: r.i16(), itemIndex: r.i16(), RefiningLevel: r.i16() })),
    NOTIFY_WEAPONITEMLIST: reply(0x0221, -1, (r) => ({ itemList: r.list(DAMAGED_ITEM) })),
    ACK_WEAPONREFINE: reply(0x0223, { 0: 8, 20_181_121: 10 }, (r) => ({ msg: r.i32(), ITID: r.itemId() })),
    REPAIRITEMLIST: reply(0x01fc, -1, (r) => ({ itemList: r.list(DAMAGED_ITEM) })),
    REPAIRITEMLIST2: reply(0x0b65, -1, (r) => ({ itemList: r.list(DAMAGED_ITEM2) })),
    ACK_ITEMREPAIR: reply(0x01fe, 5, (r) => ({ index: r.i16(), result: r.u8() })),

    GRADE_ENCHANT_MATERIAL_LIST: reply(0x0b5a, -1, (r) => ({
        index: r.i16(),
        success_chance: r.i32(),
        blessing_info: { id: r.i32(), amount: r.i32(), max_blessing: r.i32(), bonus: r.i32() },
        protect_itemid: r.i32(),
        protect_amount: r.i32(),
        materialList: r.list(GRADING_MATERIAL),
    })),
    GRADE_ENCHANT_ACK: reply(0x0b5d, 10, (r) => ({ index: r.i16(), grade: r.i16(), result: r.i32() })),

    RESPONSE_ENCHANT: reply(0x0b9f, 10, (r) => ({ msgId: r.i32(), ITID: r.u32() })),

    OPEN_REFORM_UI: reply(0x0b8f, 6, (r) => ({ ITID: r.i32() })),
    ITEM_REFORM_ACK: reply(0x0b92, 5, (r) => ({ index: r.i16(), result: r.i8() })),

    RANDOM_UPGRADE_ITEM_UI_OPEN: reply(0x0ab4, { 0: 4, 20_181_121: 6 }, (r) => ({ itemId: r.itemId() })),
    ACK_RANDOM_UPGRADE_ITEM: reply(0x0ab7, 4, (r) => ({ result: r.i16() })),

    CHANGE_ITEM_OPTION: reply(0x0b43, { 0: 44, 20_181_121: 47, 20_191_224: 48 }, (r) => ({
        index: r.i16(),
        isDamaged: r.i8(),
        slot: readSlot(r),
        Options: readOptions(r),
        refiningLevel: r.u8(),
        // The first servers with this packet had no grades.
        ...(r.remaining > 0 && { enchantgrade: r.u8() }),
    })),
};
