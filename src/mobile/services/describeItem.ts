import { stripColorCodes } from '../../core/text/formatText';
import { findEntry } from '../../db/findEntry';
import { ItemTable } from '../../db/tables/items/ItemTable';

/** Describes a kind of item in plain text. The server may offer items that are missing in the game's tables. */
export function describeItem(itemId: number) {
    const record = findEntry(ItemTable, itemId);
    return {
        name: stripColorCodes(record?.identifiedDisplayName ?? '') || `Item ${itemId}`,
        description: stripColorCodes([record?.identifiedDescriptionName ?? ''].flat().join('\n')),
        icon: record?.identifiedResourceName,
    };
}
