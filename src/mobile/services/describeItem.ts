import { stripColorCodes } from '../../core/text/formatText';
import { findEntry } from '../../db/findEntry';
import { ItemTable } from '../../db/tables/items/ItemTable';

/** A kind of item that the server offers, which the game's tables may lack. All texts are plain. */
export function describeItem(itemId: number) {
    const record = findEntry(ItemTable, itemId);
    return {
        name: stripColorCodes(record?.identifiedDisplayName ?? '') || `Item ${itemId}`,
        description: stripColorCodes([record?.identifiedDescriptionName ?? ''].flat().join('\n')),
        icon: record?.identifiedResourceName,
    };
}
