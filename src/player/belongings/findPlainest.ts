import { BOUND, countOf, type ItemEntry, listOptions } from '../../db/lookups/items/ItemEntry';
import { bag } from './bag';

/** Rates what the player would lose beyond a plain piece of the same item. Each value outweighs all after it. */
const rateWork = ({ index, PlaceETCTab, enchantgrade = 0, slot, Options, RefiningLevel = 0 }: ItemEntry): number =>
    [
        Number(Boolean(PlaceETCTab || bag.secondSet.get(index))),
        enchantgrade,
        Object.values(slot ?? {}).filter((card) => card > BOUND).length,
        // Many items are found with an option or two, which must not outweigh a high refine level.
        listOptions({ Options }).length + RefiningLevel,
        Number(slot?.card4 === BOUND),
    ].reduce((sum, value) => sum * 100 + value, 0);

/**
 * Finds the carried stack of an item that the player will miss least, for a payment that doesn't let the player choose. Stacks
 * that hold enough pieces come first.
 */
export function findPlainest(itemId: number, pieces = 1): ItemEntry | undefined {
    const lacksPieces = (entry: ItemEntry) => Number(countOf(entry) < pieces);
    return bag.carried.entries
        .filter(({ ITID }) => ITID === itemId)
        .sort((a, b) => lacksPieces(a) - lacksPieces(b) || rateWork(a) - rateWork(b))[0];
}
