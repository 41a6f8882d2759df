import { findEntry } from '../../findEntry';
import { type ItemRecord, ItemTable } from '../../tables/items/ItemTable';
import type { BareItem } from './ItemEntry';

/** An item's record, ready to be shown: every list of lines has become one text. */
interface ItemInfo extends ItemRecord {
    unidentifiedDisplayName: string;
    unidentifiedResourceName: string;
    unidentifiedDescriptionName: string;
    identifiedDisplayName: string;
    identifiedResourceName: string;
    identifiedDescriptionName: string;
    processitemlist: string;
    prefixName: string;
    isPostfix: boolean;
}

const ITEM_SPRITES = 'data/sprite/\xBE\xC6\xC0\xCC\xC5\xDB'; // 아이템
const UNKNOWN_NAME = 'Unknown Item';
const UNKNOWN_RESOURCE = '\xBB\xE7\xB0\xFA'; // 사과
const UNKNOWN_DESCRIPTION = '...';

/** The record for all items that the tables lack. */
const unknownItem: ItemRecord = { slotCount: 0, ClassNum: 0 };

const joinLines = (lines: string | readonly string[] | undefined) =>
    typeof lines === 'object' ? lines.join('\n') : lines;

/**
 * An item's record, or the shared one for unknown items. Loaders may change a record even after its first use, so every
 * call completes missing fields and joins lists of lines.
 */
export function getItemInfo(itemId: number | string): ItemInfo {
    const item = findEntry(ItemTable, itemId) ?? unknownItem;
    item.unidentifiedDisplayName ??= UNKNOWN_NAME;
    item.unidentifiedResourceName ??= UNKNOWN_RESOURCE;
    item.unidentifiedDescriptionName = joinLines(item.unidentifiedDescriptionName) ?? UNKNOWN_DESCRIPTION;
    item.identifiedDisplayName ??= UNKNOWN_NAME;
    item.identifiedResourceName ??= UNKNOWN_RESOURCE;
    item.identifiedDescriptionName = joinLines(item.identifiedDescriptionName) ?? UNKNOWN_DESCRIPTION;
    item.processitemlist = joinLines(item.processitemlist) ?? '';
    item.prefixName ??= '';
    item.isPostfix ??= false;
    return item as ItemInfo;
}

/** The name of an item's picture files. */
export function getResourceName({ ITID, IsIdentified }: BareItem): string {
    const info = getItemInfo(ITID);
    return IsIdentified ? info.identifiedResourceName : info.unidentifiedResourceName;
}

/** The sprite of an item on the ground, without extension. */
export function getItemPath(itemId: number | string, isIdentified: boolean | number): string {
    const item = getItemInfo(itemId);
    return `${ITEM_SPRITES}/${isIdentified ? item.identifiedResourceName : item.unidentifiedResourceName}`;
}
