import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import type { Place } from './itemRequests';

// Decides where a whole stack goes that the player sends on with one press. A stack from the inventory is first offered
// to the open windows that take stacks. Otherwise it goes to the first open place.

/** Of the windows that take stacks, the one with the highest priority is asked first. */
export const InventoryTransferPriority = Object.freeze({
    TRADE: 300,
    NPC_STORE: 400,
} as const);

/** What a window implements to take stacks out of the inventory. */
export interface InventoryStackReceiver {
    readonly inventoryTransferPriority?: number;
    /** Takes the stack, if the window has a use for it. True when it has taken the stack. */
    receiveInventoryItemStack(entry: ItemEntry): boolean;
}

/** The places between which things move. A whole stack goes to the first one that is open. */
export const PLACES: readonly Place[] = ['Storage', 'Inventory', 'CartItems'];

/** Offers a stack to the windows one after another, until one takes it. */
export const offerStack = (entry: ItemEntry, receivers: readonly InventoryStackReceiver[]): boolean =>
    [...receivers]
        .sort((a, b) => (b.inventoryTransferPriority ?? 0) - (a.inventoryTransferPriority ?? 0))
        .some((receiver) => receiver.receiveInventoryItemStack(entry));

/** The first open place to which a stack can go if no window has taken it. Undefined if no other place is open. */
export const findNextPlace = (from: Place, isOpen: (place: Place) => boolean): Place | undefined =>
    PLACES.find((place) => place !== from && isOpen(place));
