/*
 * Describes the packets for items on the ground and in use: picking up, throwing, using, and
 * putting on or taking off. Requests are lists of fields in CZ, and replies in ZC join an id and a
 * size to a reader. The readers for pickup answers build on one another by spreading an earlier
 * one and adding fields at its end, so a change in readPickedUp reaches all these answers but
 * ITEM_PICKUP_ACK8, which reads its own fields.
 */
import { gradedSize, readOptions, readSlot, readSlot32 } from '../items/itemRecords';
import { byDate, i16, u8, u16, u32 } from '../layout/fields';
import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { reply } from '../layout/reply';
import { datedRequest, request } from '../layout/request';
import { since } from '../layout/since';

/**
 * Passed as an option to the three requests about switching equipment.
 */
const ALSO_INCOMING = { alsoIncoming: true };
/** The size of the newer answer to putting on an item, which also holds the item's look. */
const WEAR_ACK_WITH_VIEW = 9;

/**
 * One row of 6 bytes, which SEND_SWAP_EQUIPITEM_INFO reads as a list.
 */
const SWITCH_ITEM = record((r) => ({ index: r.i16(), position: r.u32() }));

/**
 * The start of a pickup answer. Its length follows the client date: from 20181121 the item id is 2
 * bytes longer and the slots 8. That is the step from 23 to 33 in ITEM_PICKUP_ACK, and the same 10
 * bytes in the others built on it.
 */
const readPickedUp = (r: PacketReader) => ({
    index: r.u16(),
    count: r.u16(),
    ITID: r.itemId(),
    IsIdentified: r.u8(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot(r),
});

/**
 * location has 16 bits here and 32 in readPickup5, so that reader starts from readPickedUp and not
 * from this one.
 */
const readPickup = (r: PacketReader) => ({
    ...readPickedUp(r),
    location: r.u16(),
    type: r.u8(),
    result: r.u8(),
});

/**
 * ITEM_PICKUP_ACK3 reads bindOnEquipType after these fields, which takes it from 27 to 29 bytes.
 */
const readPickup2 = (r: PacketReader) => ({ ...readPickup(r), HireExpireDate: r.i32() });

/**
 * The wider location makes this answer 2 bytes longer than ITEM_PICKUP_ACK3, 31 against 29 before
 * 20181121, though both have the same fields.
 */
const readPickup5 = (r: PacketReader) => ({
    ...readPickedUp(r),
    location: r.i32(),
    type: r.u8(),
    result: r.u8(),
    HireExpireDate: r.i32(),
    bindOnEquipType: r.u16(),
});

/**
 * ITEM_PICKUP_ACK7 goes on from here with favorite, and with look only if bytes remain: in a
 * packet of 57 bytes none do, and the result has no look property.
 */
const readPickup6 = (r: PacketReader) => ({ ...readPickup5(r), Options: readOptions(r) });

/**
 * For the second and third falling entries. ITEM_FALL_ENTRY has no type between the item id and
 * IsIdentified, so it reads its own fields. The count is left to the replies, because it is signed
 * in one and unsigned in the other.
 */
const readFalling = (r: PacketReader) => ({
    ITAID: r.u32(),
    ITID: r.itemId(),
    type: r.u16(),
    IsIdentified: r.u8(),
    xPos: r.i16(),
    yPos: r.i16(),
    subX: r.u8(),
    subY: r.u8(),
});

const readThrown = (r: PacketReader) => ({ Index: r.u16(), count: r.i16() });

/** Reads whether an item was put on or taken off. In the newer packets, 0 means success. */
const readSuccess = (r: PacketReader) => r.u8() === 0;

/**
 * byDate chooses the width of wearLocation when the request is written: 4 bytes from 20120925 on
 * and 2 before. USE_ITEM and REQ_WEAR_EQUIP name no id here; PACKETVER.addSupport can give them
 * one.
 */
export const CZ = {
    ITEM_PICKUP: datedRequest({ ITAID: u32 }, 0x0362),
    ITEM_THROW: datedRequest({ Index: u16, count: i16 }, 0x0363),
    USE_ITEM: datedRequest({ index: u16, AID: u32 }),
    REQ_WEAR_EQUIP: datedRequest({ index: u16, wearLocation: byDate(20_120_925, u32, u16) }),
    REQ_TAKEOFF_EQUIP: request(0x00ab, { index: u16 }),
    RECV_ROULETTE_ITEM: request(0x0a21, { condition: u8 }),

    REQ_WEAR_SWITCHEQUIP_ADD: request(0x0a97, { index: u16, wearLocation: u32 }, ALSO_INCOMING),
    REQ_WEAR_SWITCHEQUIP_REMOVE: request(0x0a99, { index: u16 }, ALSO_INCOMING),
    REQ_FULLSWITCH: request(0x0a9c, {}, ALSO_INCOMING),
};

/**
 * REQ_WEAR_EQUIP_ACK goes by the packet's length and not by the date: it reads viewid only from 9
 * bytes on, because id, index, wearLocation and result already fill 2 + 2 + 2 + 1 = 7. The flag in
 * REQ_WEAR_SWITCHEQUIP_ADD_RESULT does go by the date: 32 bits make 12 bytes, and 16 bits from
 * 20170503 on make 10. result is a plain number in the older equipment answers and a boolean where
 * readSuccess is used. ITEM_PICKUP_ACK8 has RefiningLevel near its end, so it can't spread
 * readPickedUp.
 */
export const ZC = {
    ITEM_ENTRY: reply(0x009d, { 0: 17, 20_181_121: 19 }, (r) => ({
        ITAID: r.u32(),
        ITID: r.itemId(),
        IsIdentified: r.u8(),
        xPos: r.i16(),
        yPos: r.i16(),
        count: r.i16(),
        subX: r.u8(),
        subY: r.u8(),
    })),
    ITEM_FALL_ENTRY: reply(0x009e, { 0: 17, 20_181_121: 19 }, (r) => ({
        ITAID: r.u32(),
        ITID: r.itemId(),
        IsIdentified: r.u8(),
        xPos: r.i16(),
        yPos: r.i16(),
        subX: r.u8(),
        subY: r.u8(),
        count: r.i16(),
    })),
    ITEM_FALL_ENTRY2: reply(0x084b, { 0: 19, 20_181_121: 21 }, (r) => ({ ...readFalling(r), count: r.i16() })),
    ITEM_FALL_ENTRY3: reply(0x0add, { 0: 22, 20_181_121: 24 }, (r) => ({
        ...readFalling(r),
        count: r.u16(),
        showdropeffect: r.u8(),
        dropeffectmode: r.i16(),
    })),
    ITEM_DISAPPEAR: reply(0x00a1, 6, (r) => ({ ITAID: r.u32() })),

    ITEM_PICKUP_ACK: reply(0x00a0, { 0: 23, 20_181_121: 33 }, readPickup),
    ITEM_PICKUP_ACK2: reply(0x029a, { 0: 27, 20_181_121: 37 }, readPickup2),
    ITEM_PICKUP_ACK3: reply(0x02d4, { 0: 29, 20_181_121: 39 }, (r) => ({
        ...readPickup2(r),
        bindOnEquipType: r.u16(),
    })),
    ITEM_PICKUP_ACK5: reply(0x0990, { 0: 31, 20_181_121: 41 }, readPickup5),
    ITEM_PICKUP_ACK6: reply(0x0a0c, { 0: 56, 20_181_121: 66 }, readPickup6),
    ITEM_PICKUP_ACK7: reply(0x0a37, { 0: 57, 20_160_921: 59, 20_181_121: 69 }, (r) => ({
        ...readPickup6(r),
        favorite: r.u8(),
        ...(r.remaining > 0 && { look: r.u16() }),
    })),
    ITEM_PICKUP_ACK8: reply(0x0b41, gradedSize(70), (r) => ({
        index: r.u16(),
        count: r.u16(),
        ITID: r.u32(),
        IsIdentified: r.u8(),
        IsDamaged: r.u8(),
        slot: readSlot32(r),
        location: r.i32(),
        type: r.u8(),
        result: r.u8(),
        HireExpireDate: r.i32(),
        bindOnEquipType: r.u16(),
        Options: readOptions(r),
        favorite: r.u8(),
        look: r.u16(),
        RefiningLevel: r.u8(),
        ...(r.remaining > 0 && { enchantgrade: r.u8() }),
    })),

    ITEM_THROW_ACK: reply(0x00af, 6, readThrown),
    USE_ITEM_ACK: reply(0x00a8, 7, (r) => ({ index: r.u16(), count: r.i16(), result: r.u8() })),
    USE_ITEM_ACK2: reply(0x01c8, { 0: 13, 20_181_121: 15 }, (r) => ({
        index: r.u16(),
        id: r.itemId(),
        AID: r.u32(),
        count: r.i16(),
        result: r.u8(),
    })),
    REQ_WEAR_EQUIP_ACK: reply(0x00aa, { 0: 7, 20_101_123: 9 }, (r) => ({
        index: r.u16(),
        wearLocation: r.u16(),
        ...(r.packetLength >= WEAR_ACK_WITH_VIEW && { viewid: r.u16() }),
        result: r.u8(),
    })),
    REQ_WEAR_EQUIP_ACK2: reply(0x08d0, 9, (r) => ({
        index: r.u16(),
        wearLocation: r.u16(),
        viewid: r.u16(),
        result: readSuccess(r),
    })),
    ACK_WEAR_EQUIP_V5: reply(0x0999, 11, (r) => ({
        index: r.u16(),
        wearLocation: r.u32(),
        viewid: r.u16(),
        result: readSuccess(r),
    })),
    REQ_TAKEOFF_EQUIP_ACK: reply(0x00ac, 7, (r) => ({ index: r.u16(), wearLocation: r.u16(), result: r.u8() })),
    REQ_TAKEOFF_EQUIP_ACK2: reply(0x08d1, 7, (r) => ({
        index: r.u16(),
        wearLocation: r.u16(),
        result: readSuccess(r),
    })),
    ACK_TAKEOFF_EQUIP_V5: reply(0x099a, 9, (r) => ({
        index: r.u16(),
        wearLocation: r.u32(),
        result: readSuccess(r),
    })),

    REQ_WEAR_SWITCHEQUIP_ADD_RESULT: reply(0x0a98, { 0: 12, 20_170_503: 10 }, (r) => ({
        index: r.u16(),
        location: r.u32(),
        flag: since(20_170_503) ? r.u16() : r.u32(),
    })),
    REQ_WEAR_SWITCHEQUIP_REMOVE_RESULT: reply(0x0a9a, 10, (r) => ({
        index: r.u16(),
        location: r.u32(),
        flag: r.u16(),
    })),
    SEND_SWAP_EQUIPITEM_INFO: reply(0x0a9b, -1, (r) => ({ ItemInfo: r.list(SWITCH_ITEM) })),
    REQ_FULLSWITCH_RESULT: reply(0x0a9d, 4, (r) => ({ failed: r.u16() })),

    MVP_GETTING_ITEM: reply(0x010a, { 0: 4, 20_181_121: 6 }, (r) => ({ ITID: r.itemId() })),
    THROW_MVPITEM: reply(0x010d, 2),
    READ_BOOK: reply(0x0294, 10, (r) => ({ bookID: r.u32(), page: r.u32() })),
    HAT_EFFECT: reply(0x0a3b, -1, (r) => ({ GID: r.u32(), enabled: r.i8(), hatEffectIDs: r.list(i16) })),
    RECV_ROULETTE_ITEM: reply(0x0a22, { 0: 5, 20_181_121: 7 }, (r) => ({
        result: r.u8(),
        additionItemID: r.itemId(),
    })),
};
