/*
 * Checks the item rules behind the details window: card slots, option lines, the try-on test and
 * the panel height. Most cases start from one identified sword with two slots and override just
 * the fields that matter to them.
 */
import { expect, test } from 'vitest';
import type { BareItem } from '../../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import { ItemTable } from '../../../db/tables/items/ItemTable';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { NameTable_VAR } from '../../../db/tables/items/NameTable_VAR';
import { canPreview, fitPanelHeight, listCardSlots, listOptionLines } from './itemFacts';

// The count is a string here, which `listCardSlots` turns into a number before comparing places
// with it.
ItemTable[70_000] = { slotCount: '2' };
const slot = (card1: number, card4 = 0) => ({ card1, card2: 0, card3: 0, card4 });
const sword: BareItem = { ITID: 70_000, type: ItemTypes.WEAPON, IsIdentified: 1 };

// A card that is present is kept whatever its place, so 4700 shows in the fourth place of a
// two-slot sword. Empty places count as free below the slot count and as disabled from there on.
test.each<[string, Partial<BareItem>, unknown[]]>([
    ['one card of two', { slot: slot(4001) }, [4001, 'empty', 'disabled', 'disabled']],
    ['an enchantment past the slots', { slot: slot(0, 4700) }, ['empty', 'empty', 'disabled', 4700]],
    ['a forged weapon', { slot: slot(255) }, []],
    ['a bound one', { slot: slot(0, 1) }, []],
    ['an unidentified one', { IsIdentified: 0 }, []],
    ['a pet egg sent as armour', { ITID: 9050, type: ItemTypes.ARMOR }, []],
    ['an item without a type', { type: undefined }, []],
])('the card slots of %s', (_, fields, slots) => expect(listCardSlots({ ...sword, ...fields })).toEqual(slots));

test('options skip empty places, and stay hidden for unidentified items', () => {
    NameTable_VAR[900] = 'Luck +%d%%';
    const Options = [null, { index: 0, value: 1, param: 0 }, { index: 900, value: 5, param: 0 }];
    expect(listOptionLines({ ...sword, Options })).toEqual(['Luck +5%']);
    expect(listOptionLines({ ...sword, Options, IsIdentified: 0 })).toEqual([]);
});

// The last case has a fitting location but no sprite number, and the sword's table entry has no
// `ClassNum`, so its view is 0.
test.each([
    [{ location: EquipLocations.GARMENT, wItemSpriteNumber: 3 }, false],
    [{ WearState: EquipLocations.COSTUME_ROBE, wItemSpriteNumber: 3 }, true],
    [{ location: EquipLocations.HEAD_TOP }, false],
])('%o can be tried on: %s', (fields, can) => expect(canPreview({ ...sword, ...fields })).toBe(can));

// With margins of 45, a text of 50 needs 95 and is raised to 140, 300 needs 345, and 1000 is cut
// to 448.
test('the panel follows its text within its limits', () =>
    expect([50, 300, 1000].map((text) => fitPanelHeight(2000, text, 140))).toEqual([140, 345, 448]));
