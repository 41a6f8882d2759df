import type { PacketReader } from '../layout/PacketReader';
import { record } from '../layout/record';
import { since } from '../layout/since';

/** A random option of an item; index 0 means none. */
export interface ItemOption {
    index: number;
    value: number;
    param: number;
}

/** The cards in an item's slots. */
export interface ItemSlot {
    card1: number;
    card2: number;
    card3: number;
    card4: number;
}

const OPTION_COUNT = 5;
/** Between these two client dates, servers don't send the grade of an item. */
const GRADE_LEFT_OUT = 20_191_016;
const GRADE_BACK = 20_191_224;

export const hasGrade = (): boolean => !since(GRADE_LEFT_OUT) || since(GRADE_BACK);

/** The sizes of a packet about an item, by client date. `bytes` is the size with the item's grade. */
export const gradedSize = (bytes: number) => ({ 0: bytes, [GRADE_LEFT_OUT]: bytes - 1, [GRADE_BACK]: bytes });

const readOption = (r: PacketReader): ItemOption => ({ index: r.i16(), value: r.i16(), param: r.i8() });

/** Reads an item's five options into positions 1 to 5, where the rest of the client expects them. */
export function readOptions(r: PacketReader): ItemOption[] {
    const options: ItemOption[] = [];
    for (let i = 1; i <= OPTION_COUNT; i++) options[i] = readOption(r);
    return options;
}

export const readSlot16 = (r: PacketReader): ItemSlot => ({
    card1: r.u16(),
    card2: r.u16(),
    card3: r.u16(),
    card4: r.u16(),
});

export const readSlot32 = (r: PacketReader): ItemSlot => ({
    card1: r.u32(),
    card2: r.u32(),
    card3: r.u32(),
    card4: r.u32(),
});

/** Reads the cards of an item. The width of their ids depends on the client date. */
export const readSlot = (r: PacketReader): ItemSlot => ({
    card1: r.itemId(),
    card2: r.itemId(),
    card3: r.itemId(),
    card4: r.itemId(),
});

const readNormalV1 = (r: PacketReader) => ({
    index: r.i16(),
    ITID: r.u16(),
    type: r.u8(),
    IsIdentified: r.u8(),
    count: r.i16(),
    WearState: r.u16(),
});

const readNormalV2 = (r: PacketReader) => ({ ...readNormalV1(r), slot: readSlot16(r) });

const readNormalFlags = (flags: number) => ({ IsIdentified: flags & 1, PlaceETCTab: flags & 2 });

const readEquipFlags = (flags: number) => ({
    IsIdentified: flags & 1,
    IsDamaged: flags & 2,
    PlaceETCTab: flags & 4,
});

const readEquipV1 = (r: PacketReader) => ({
    index: r.i16(),
    ITID: r.u16(),
    type: r.u8(),
    IsIdentified: r.u8(),
    location: r.u16(),
    WearState: r.u16(),
    IsDamaged: r.u8(),
    RefiningLevel: r.u8(),
    slot: readSlot16(r),
});

const readEquipV2 = (r: PacketReader) => ({ ...readEquipV1(r), HireExpireDate: r.i32() });

const readEquipV4Head = (r: PacketReader) => ({
    index: r.i16(),
    ITID: r.u16(),
    type: r.u8(),
    location: r.u32(),
    WearState: r.u32(),
    RefiningLevel: r.u8(),
    slot: readSlot16(r),
    HireExpireDate: r.i32(),
    bindOnEquipType: r.u16(),
    wItemSpriteNumber: r.u16(),
});

/** The records of stackable items. */
export const NORMALITEM_INFO_V1 = record(readNormalV1);
export const NORMALITEM_INFO_V2 = record(readNormalV2);
export const NORMALITEM_INFO_V3 = record((r) => ({ ...readNormalV2(r), HireExpireDate: r.i32() }));
export const NORMALITEM_INFO_V4 = record((r) => ({
    index: r.i16(),
    ITID: r.u16(),
    type: r.u8(),
    count: r.i16(),
    WearState: r.u32(),
    slot: readSlot16(r),
    HireExpireDate: r.i32(),
    ...readNormalFlags(r.u8()),
}));
export const NORMALITEM_INFO_V5 = record((r) => ({
    index: r.i16(),
    ITID: r.itemId(),
    type: r.u8(),
    count: r.i16(),
    WearState: r.u32(),
    slot: readSlot(r),
    HireExpireDate: r.i32(),
    ...readNormalFlags(r.u8()),
}));

/** The records of equipment, one for each version of the packets. */
export const EQUIPITEM_INFO_V1 = record(readEquipV1);
export const EQUIPITEM_INFO_V2 = record(readEquipV2);
export const EQUIPITEM_INFO_V3 = record((r) => ({
    ...readEquipV2(r),
    bindOnEquipType: r.u16(),
    wItemSpriteNumber: r.u16(),
}));
export const EQUIPITEM_INFO_V4 = record((r) => ({ ...readEquipV4Head(r), ...readEquipFlags(r.u8()) }));
export const EQUIPITEM_INFO_V5 = record((r) => ({
    ...readEquipV4Head(r),
    nRandomOptionCnt: r.i8(),
    Options: readOptions(r),
    ...readEquipFlags(r.u8()),
}));
export const EQUIPITEM_INFO_V6 = record((r) => ({
    index: r.i16(),
    ITID: r.u32(),
    type: r.u8(),
    location: r.u32(),
    WearState: r.u32(),
    RefiningLevel: r.u8(),
    slot: readSlot32(r),
    HireExpireDate: r.i32(),
    bindOnEquipType: r.u16(),
    wItemSpriteNumber: r.u16(),
    nRandomOptionCnt: r.i8(),
    Options: readOptions(r),
    ...readEquipFlags(r.u8()),
}));
export const EQUIPITEM_INFO_V7 = record((r) => ({
    index: r.i16(),
    ITID: r.u32(),
    type: r.u8(),
    location: r.u32(),
    WearState: r.u32(),
    slot: readSlot32(r),
    HireExpireDate: r.i32(),
    bindOnEquipType: r.u16(),
    wItemSpriteNumber: r.u16(),
    nRandomOptionCnt: r.i8(),
    Options: readOptions(r),
    RefiningLevel: r.u8(),
    ...(hasGrade() && { enchantgrade: r.u8() }),
    ...readEquipFlags(r.u8()),
}));
