/*
 * Declares the packets for item lists, for viewing the equipment of another character, and for
 * changes to the inventory. The replies differ mainly in the version of the item record, so most
 * combine a short start with a list of the matching record type. Such a list takes the rest of the
 * packet and therefore comes last. The client date matters where one packet id has been used with
 * different records.
 */
import { type Field, i8, i16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { request } from '../layout/request';
import { since } from '../layout/since';
import {
    EQUIPITEM_INFO_V1,
    EQUIPITEM_INFO_V2,
    EQUIPITEM_INFO_V3,
    EQUIPITEM_INFO_V4,
    EQUIPITEM_INFO_V5,
    EQUIPITEM_INFO_V6,
    EQUIPITEM_INFO_V7,
    NORMALITEM_INFO_V1,
    NORMALITEM_INFO_V2,
    NORMALITEM_INFO_V3,
    NORMALITEM_INFO_V4,
    NORMALITEM_INFO_V5,
} from './itemRecords';

const ALSO_INCOMING = { alsoIncoming: true };

/**
 * Keeps everything of i8 except how it writes, so the field still takes one byte. Any truthy value
 * becomes 1, so 5 is sent as 1, and an unset value becomes 0.
 */
const flag: Field<number | boolean> = { ...i8, write: (w, value) => w.writeChar(value ? 1 : 0) };

/**
 * The date is checked while a record is read, not when the module loads, so a PACKETVER set later
 * still counts. With the wrong version, records of 67 bytes would be divided as if they had 57.
 */
const EQUIPPED_ITEM = record((r) => (since(20_181_121) ? EQUIPITEM_INFO_V6 : EQUIPITEM_INFO_V5).read(r));

/**
 * Reads 40 bytes, 24 for the name and 8 numbers of 2 bytes.
 */
const readLook = (r: PacketReader) => ({
    characterName: r.str(24),
    job: r.i16(),
    head: r.i16(),
    accessory: r.i16(),
    accessory2: r.i16(),
    accessory3: r.i16(),
    Robe: r.i16(),
    headpalette: r.i16(),
    bodypalette: r.i16(),
});

/**
 * With `sex` the part before the items has 41 bytes.
 */
const readWearer = (r: PacketReader) => ({ ...readLook(r), sex: r.u8() });
/**
 * body2 stands before `sex`, so it can't simply be appended to readWearer. This start has 43
 * bytes.
 */
const readWearer6 = (r: PacketReader) => ({ ...readLook(r), body2: r.i16(), sex: r.u8() });
/**
 * Serves two replies with different ids but the same layout, V2 and V3.
 */
const readEquipmentWindow = (r: PacketReader) => ({ ...readWearer(r), ItemInfo: r.list(EQUIPITEM_INFO_V3) });

/**
 * item_index and `favorite` follow the id directly, so INVENTORY_TAB is 5 bytes long. The other
 * requests carry an AID or nothing.
 */
export const CZ = {
    EQUIPWIN_MICROSCOPE: request(0x02d6, { AID: u32 }),
    INVENTORY_TAB: request(0x0907, { item_index: i16, favorite: flag }, ALSO_INCOMING),
    REQ_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE: request(0x0b14, {}, ALSO_INCOMING),
    REQ_EXTEND_BODYITEM_SIZE: request(0x0b16, {}, ALSO_INCOMING),
    CLOSE_MSGBOX_EXTEND_BODYITEM_SIZE: request(0x0b19, {}, ALSO_INCOMING),
};

/**
 * The oldest two lists name their items itemInfo and the later ones ItemInfo, so a handler for
 * several of them has to know both spellings. EQUIPWIN_MICROSCOPE lists its fields itself because
 * it has no Robe: its start has 39 bytes, and readWearer would take 2 bytes of the first item. The
 * packet version and the record version don't always agree, as V2 and V3 of that packet both hold
 * EQUIPITEM_INFO_V3. SPLIT_SEND_ITEMLIST_EQUIP picks its record by date, while
 * SPLIT_SEND_ITEMLIST_EQUIP2 has a fixed one.
 */
export const ZC = {
    NORMAL_ITEMLIST: reply(0x00a3, -1, (r) => ({ itemInfo: r.list(NORMALITEM_INFO_V1) })),
    NORMAL_ITEMLIST2: reply(0x01ee, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V2) })),
    NORMAL_ITEMLIST3: reply(0x02e8, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V3) })),
    NORMAL_ITEMLIST4: reply(0x0991, -1, (r) => ({ ItemInfo: r.list(NORMALITEM_INFO_V4) })),
    EQUIPMENT_ITEMLIST: reply(0x00a4, -1, (r) => ({ itemInfo: r.list(EQUIPITEM_INFO_V1) })),
    EQUIPMENT_ITEMLIST2: reply(0x0295, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V2) })),
    EQUIPMENT_ITEMLIST3: reply(0x02d0, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V3) })),
    EQUIPMENT_ITEMLIST4: reply(0x0992, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V4) })),
    EQUIPMENT_ITEMLIST5: reply(0x0a0d, -1, (r) => ({ ItemInfo: r.list(EQUIPITEM_INFO_V5) })),

    SPLIT_SEND_ITEMLIST_SET: reply(0x0b08, -1, (r) => ({ invType: r.u8(), name: r.text() })),
    SPLIT_SEND_ITEMLIST_NORMAL: reply(0x0b09, -1, (r) => ({
        invType: r.u8(),
        ItemInfo: r.list(NORMALITEM_INFO_V5),
    })),
    SPLIT_SEND_ITEMLIST_EQUIP: reply(0x0b0a, -1, (r) => ({ invType: r.u8(), ItemInfo: r.list(EQUIPPED_ITEM) })),
    SPLIT_SEND_ITEMLIST_EQUIP2: reply(0x0b39, -1, (r) => ({ invType: r.u8(), ItemInfo: r.list(EQUIPITEM_INFO_V7) })),
    SPLIT_SEND_ITEMLIST_RESULT: reply(0x0b0b, 4, (r) => ({ invType: r.u8(), flag: r.u8() })),

    EQUIPWIN_MICROSCOPE: reply(0x02d7, -1, (r) => ({
        characterName: r.str(24),
        job: r.i16(),
        head: r.i16(),
        accessory: r.i16(),
        accessory2: r.i16(),
        accessory3: r.i16(),
        headpalette: r.i16(),
        bodypalette: r.i16(),
        sex: r.u8(),
        ItemInfo: r.list(EQUIPITEM_INFO_V3),
    })),
    EQUIPWIN_MICROSCOPE_V2: reply(0x0859, -1, readEquipmentWindow),
    EQUIPWIN_MICROSCOPE_V3: reply(0x0906, -1, readEquipmentWindow),
    EQUIPWIN_MICROSCOPE_V4: reply(0x0997, -1, (r) => ({ ...readWearer(r), ItemInfo: r.list(EQUIPITEM_INFO_V4) })),
    EQUIPWIN_MICROSCOPE_V5: reply(0x0a2d, -1, (r) => ({ ...readWearer(r), ItemInfo: r.list(EQUIPITEM_INFO_V5) })),
    EQUIPWIN_MICROSCOPE_V6: reply(0x0b03, -1, (r) => ({
        ...readWearer6(r),
        ItemInfo: r.list(EQUIPITEM_INFO_V6),
    })),
    EQUIPWIN_MICROSCOPE_V7: reply(0x0b37, -1, (r) => ({
        ...readWearer6(r),
        ItemInfo: r.list(EQUIPITEM_INFO_V7),
    })),

    DELETE_ITEM_FROM_BODY: reply(0x07fa, 8, (r) => ({ DeleteType: r.i16(), Index: r.u16(), Count: r.i16() })),
    EQUIP_ARROW: reply(0x013c, 4, (r) => ({ index: r.i16() })),
    EQUIPITEM_DAMAGED: reply(0x02bb, 8, (r) => ({ wearLocation: r.u16(), accountID: r.u32() })),
    NOTIFY_BIND_ON_EQUIP: reply(0x02d3, 4, (r) => ({ index: r.u16() })),
    ITEM_FAVORITE: reply(0x0908, 5, (r) => ({ index: r.u16(), favorite: r.u8() })),

    ACK_OPEN_MSGBOX_EXTEND_BODYITEM_SIZE: reply(0x0b15, 7, (r) => ({ result: r.u8(), itemId: r.u32() })),
    ACK_EXTEND_BODYITEM_SIZE: reply(0x0b17, 3, (r) => ({ result: r.u8() })),
    EXTEND_BODYITEM_SIZE: reply(0x0b18, 4, (r) => ({ type: r.u16() })),
};
