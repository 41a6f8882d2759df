import { type BareItem, BOUND, listOptions } from '../../../db/lookups/items/ItemEntry';
import { getItemInfo } from '../../../db/lookups/items/itemInfo';
import { isPetEgg } from '../../../db/lookups/items/itemRecipes';
import { getMessage, getOptionName } from '../../../db/lookups/messages';
import { EquipLocations } from '../../../db/tables/items/EquipLocations';
import type { ItemMoveInfo } from '../../../db/tables/items/ItemTable';
import { GEAR_TYPES, ItemTypes } from '../../../db/tables/items/ItemTypes';

/**
 * Values of the first card slot for items that a player has forged, brewed or named. Their slots hold the maker, and no
 * cards.
 */
const MADE_MARKS = [255, 254, 65_280];
const MAX_PANEL_HEIGHT = 448;
/** The height of the panel above and below its description. */
export const PANEL_MARGINS = 45;

/** The restrictions, in the order in which they are shown. */
const RESTRICTION_MESSAGES: readonly (readonly [keyof ItemMoveInfo, number])[] = [
    ['Drop', 2788],
    ['Storage', 2789],
    ['Cart', 2790],
    ['Mail', 2791],
    ['Exchange', 2792],
    ['GuildStorage', 2794],
    ['NPCSale', 2795],
];

const PREVIEW_LOCATIONS =
    EquipLocations.HEAD_BOTTOM |
    EquipLocations.HEAD_MID |
    EquipLocations.HEAD_TOP |
    EquipLocations.COSTUME_HEAD_BOTTOM |
    EquipLocations.COSTUME_HEAD_MID |
    EquipLocations.COSTUME_HEAD_TOP |
    EquipLocations.COSTUME_ROBE;

/** A card's id, a free slot, or a slot that the item doesn't have. */
export type CardSlot = number | 'empty' | 'disabled';

/** The four slots of a piece of equipment; none for an item that shows no cards. */
export function listCardSlots({ ITID, type, slot, IsIdentified }: BareItem): CardSlot[] {
    const { card1 = 0, card2 = 0, card3 = 0, card4 = 0 } = slot ?? {};
    const isSpecial =
        MADE_MARKS.includes(card1) || card4 === BOUND || (type === ItemTypes.ARMOR && isPetEgg(Number(ITID)));
    if (!IsIdentified || !GEAR_TYPES.includes(type) || isSpecial) return [];
    const slotCount = Number(getItemInfo(ITID).slotCount ?? 0);
    return [card1, card2, card3, card4].map((card, place) => card || (place < slotCount ? 'empty' : 'disabled'));
}

export function listOptionLines(item: BareItem): string[] {
    if (!item.IsIdentified) return [];
    return listOptions(item).map(({ index, value }) =>
        getOptionName(index).replace('%d', String(value)).replace('%%', '%'),
    );
}

/** One line for each place where an item may not go. */
export function listMoveRestrictions({ ITID }: BareItem): string[] {
    const { moveInfo } = getItemInfo(ITID);
    return RESTRICTION_MESSAGES.filter(([move]) => moveInfo?.[move]).map(([, message]) => getMessage(message));
}

export const getItemLocation = (item: BareItem): number => item.location ?? item.WearState ?? item.WearLocation ?? 0;

export const getItemView = (item: BareItem): number => item.wItemSpriteNumber || getItemInfo(item.ITID).ClassNum || 0;

/** Whether an item can be tried on the player's figure. */
export const canPreview = (item: BareItem): boolean =>
    (getItemLocation(item) & PREVIEW_LOCATIONS) !== 0 && getItemView(item) > 0;

/** The panel's height, which is never larger than its text needs. */
export function fitPanelHeight(wanted: number, textHeight: number, minHeight: number): number {
    return Math.max(minHeight, Math.min(wanted, textHeight + PANEL_MARGINS, MAX_PANEL_HEIGHT));
}
