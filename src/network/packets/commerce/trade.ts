/*
 * Describes the packets that two players exchange during a trade. CZ pairs each request with an id
 * and its fields, and ZC pairs each reply with an id, a size in bytes and a reader. A reader takes
 * values from the PacketReader in the order in which its properties are written, so moving a
 * property changes which bytes it gets. Sizes count the two bytes of the packet id, and a size
 * that depends on the client date is an object keyed by the first date it applies to.
 */
import { gradedSize, readOptions, readSlot, readSlot32 } from '../items/itemRecords';
import { i16, i32, u8, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { reply } from '../layout/reply';
import { request } from '../layout/request';

/**
 * With two-byte ids these fields take 18 bytes, which with the packet id make 20. From 20181121
 * ids have four bytes: ITID grows by 2 and the slot by 8, hence 30.
 */
const readItem2 = (r: PacketReader) => ({
    ITID: r.itemId(),
    type: r.u8(),
    count: r.i32(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
});

const readItem3 = (r: PacketReader) => ({ ...readItem2(r), Options: readOptions(r) });

export const CZ = {
    REQ_EXCHANGE_ITEM: request(0x00e4, { AID: u32 }),
    ACK_EXCHANGE_ITEM: request(0x00e6, { result: u8 }),
    ADD_EXCHANGE_ITEM: request(0x00e8, { index: i16, count: i32 }),
    CONCLUDE_EXCHANGE_ITEM: request(0x00eb, {}),
    CANCEL_EXCHANGE_ITEM: request(0x00ed, {}),
    EXEC_EXCHANGE_ITEM: request(0x00ef, {}),
};

/**
 * ADD_EXCHANGE_ITEM5 reads its grade from whatever byte is left, so a shorter packet gives an
 * object without that property.
 */
export const ZC = {
    REQ_EXCHANGE_ITEM: reply(0x00e5, 26, (r) => ({ name: r.str(24) })),
    REQ_EXCHANGE_ITEM2: reply(0x01f4, 32, (r) => ({ name: r.str(24), GID: r.u32(), level: r.i16() })),
    ACK_EXCHANGE_ITEM: reply(0x00e7, 3, (r) => ({ result: r.u8() })),
    ACK_EXCHANGE_ITEM2: reply(0x01f5, 9, (r) => ({ result: r.u8(), GID: r.u32(), level: r.i16() })),

    ADD_EXCHANGE_ITEM: reply(0x00e9, { 0: 19, 20_181_121: 29 }, (r) => ({
        count: r.i32(),
        ITID: r.itemId(),
        IsIdentified: r.u8(),
        IsDamaged: r.u8(),
        RefiningLevel: r.u8(),
        slot: readSlot(r),
    })),
    ADD_EXCHANGE_ITEM2: reply(0x080f, { 0: 20, 20_181_121: 30 }, readItem2),
    ADD_EXCHANGE_ITEM3: reply(0x0a09, { 0: 45, 20_181_121: 55 }, readItem3),
    ADD_EXCHANGE_ITEM4: reply(0x0a96, { 0: 51, 20_181_121: 61 }, (r) => ({
        ...readItem3(r),
        location: r.u32(),
        viewSprite: r.u16(),
    })),
    ADD_EXCHANGE_ITEM5: reply(0x0b42, gradedSize(62), (r) => ({
        ITID: r.u32(),
        type: r.u8(),
        count: r.i32(),
        IsIdentified: r.u8(),
        IsDamaged: r.u8(),
        slot: readSlot32(r),
        Options: readOptions(r),
        location: r.u32(),
        viewSprite: r.u16(),
        RefiningLevel: r.u8(),
        ...(r.remaining > 0 && { grade: r.u8() }),
    })),

    ACK_ADD_EXCHANGE_ITEM: reply(0x00ea, 5, (r) => ({ Index: r.i16(), result: r.u8() })),
    CONCLUDE_EXCHANGE_ITEM: reply(0x00ec, 3, (r) => ({ who: r.u8() })),
    CANCEL_EXCHANGE_ITEM: reply(0x00ee, 2),
    EXEC_EXCHANGE_ITEM: reply(0x00f0, 3, (r) => ({ result: r.u8() })),
    EXCHANGEITEM_UNDO: reply(0x00f1, 2),
};
