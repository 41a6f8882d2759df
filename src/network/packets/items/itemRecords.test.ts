/*
 * Checks the byte sizes of the item records on the two sides of the date when item ids became
 * wider, and decodes one equipment record from bytes set by hand.
 */
import { expect, test } from 'vitest';
import { PACKETVER } from '../../../core/state/PACKETVER';
import { PacketReader } from '../layout/PacketReader';
import * as items from './itemRecords';

/**
 * Each row has a record and its sizes before and after the change. Only `NORMALITEM_INFO_V5`
 * grows, by two bytes for its id and for each of four cards: 24 + 5 * 2 = 34.
 */
const SIZES = [
    [items.NORMALITEM_INFO_V1, 10, 10],
    [items.NORMALITEM_INFO_V2, 18, 18],
    [items.NORMALITEM_INFO_V3, 22, 22],
    [items.NORMALITEM_INFO_V4, 24, 24],
    [items.NORMALITEM_INFO_V5, 24, 34],
    [items.EQUIPITEM_INFO_V1, 20, 20],
    [items.EQUIPITEM_INFO_V2, 24, 24],
    [items.EQUIPITEM_INFO_V3, 28, 28],
    [items.EQUIPITEM_INFO_V4, 31, 31],
    [items.EQUIPITEM_INFO_V5, 57, 57],
    [items.EQUIPITEM_INFO_V6, 67, 67],
    [items.EQUIPITEM_INFO_V7, 68, 68],
] as const;

test('records have the right size before and after item ids became wider', () => {
    PACKETVER.value = 20_181_120;
    // `size` follows the current date, so it must be read before the date changes again.
    const before = SIZES.map(([{ size }]) => size);
    PACKETVER.value = 20_181_121;
    const after = SIZES.map(([{ size }]) => size);
    expect(before).toEqual(SIZES.map(([, size]) => size));
    expect(after).toEqual(SIZES.map(([, , size]) => size));
});

test('each flag is read from its own bit, and options have the positions 1 to 5', () => {
    const bytes = new Uint8Array(57);
    // The options start after 30 bytes of other fields and the option count. They take 5 * 5
    // bytes, which puts the flags at 31 + 25 = 56.
    bytes[31] = 9;
    bytes[56] = 7;
    const item = items.EQUIPITEM_INFO_V5.read(new PacketReader(bytes));
    expect(item).toMatchObject({ IsIdentified: 1, IsDamaged: 2, PlaceETCTab: 4 });
    expect(item.Options).toHaveLength(6);
    // Position 0 is a hole in the array, which is why five options give a length of 6.
    expect(item.Options[0]).toBeUndefined();
    expect(item.Options[1]).toEqual({ index: 9, value: 0, param: 0 });
});
