import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { isWindowShown } from '../../ui/kit/isWindowShown';
import type { GUIComponent } from '../../ui/window/GUIComponent';

/** Who is asked first when the player sends a whole stack out of the inventory: the highest. */
export const InventoryTransferPriority = Object.freeze({
    TRADE: 300,
    NPC_STORE: 400,
} as const);

/** What a window implements to take such stacks. */
export interface InventoryStackReceiver {
    readonly inventoryTransferPriority?: number;
    /** True when it has taken the stack. */
    receiveInventoryItemStack(entry: ItemEntry): boolean;
}

/** A window for whose work items are picked by their use: none is used up while it is shown. */
export interface ItemPicker {
    readonly picksUsedItems: true;
}

export const isItemPickerShown = (windows: ReadonlyMap<string, GUIComponent>): boolean =>
    [...windows.values()].some((window) => 'picksUsedItems' in window && isWindowShown(window));

const isReceiver = (window: GUIComponent): window is GUIComponent & InventoryStackReceiver =>
    'receiveInventoryItemStack' in window;

/** Offers a stack to the shown windows that take stacks, until one does. The registry is `UIManager.components`. */
export function routeInventoryItemStack(
    entry: ItemEntry | null | undefined,
    windows: ReadonlyMap<string, GUIComponent> | undefined,
): boolean {
    if (!entry || !windows) return false;
    return [...windows.values()]
        .filter(isReceiver)
        .filter((window) => isWindowShown(window))
        .sort((a, b) => (b.inventoryTransferPriority ?? 0) - (a.inventoryTransferPriority ?? 0))
        .some((window) => window.receiveInventoryItemStack(entry));
}
