import { countOf, type ItemEntry } from '../../db/lookups/items/ItemEntry';
import { GEAR_TYPES } from '../../db/tables/items/ItemTypes';
import { bag } from '../../player/belongings/bag';
import { cart } from '../../player/belongings/cart';
import { isStillIn } from '../../player/belongings/HeldItem';
import { itemRequests, type Place } from '../../player/belongings/itemRequests';
import { findNextPlace, type InventoryStackReceiver, offerStack, PLACES } from '../../player/belongings/stackRoute';
import { storage } from '../../player/belongings/storage';
import type { DropRules } from '../../ui/drag/attachDropTarget';
import { askAmount } from '../../ui/kit/prompts';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { WindowCatalogue } from '../WindowCatalogue';

/** A window in which the player picks items by using them. While it is shown, no item is used up. */
export interface ItemPicker {
    readonly picksUsedItems: true;
}

export const isItemPickerShown = (windows: ReadonlyMap<string, GUIComponent>): boolean =>
    [...windows.values()].some((window) => 'picksUsedItems' in window && window.isShown);

/** The order in which open workbenches are asked whether they take an item: the highest number first. */
export const WorkbenchPriority = { ENCHANT: 1, GRADE: 2, REFINE: 3 } as const;

/** A window that works on equipment. While it is shown, equipment that the player uses goes into the window. */
export interface Workbench {
    readonly workbenchPriority: number;
    /** Takes the equipment, which the character then doesn't put on. Returns whether the window has taken it. */
    receiveUsedEquipment(entry: ItemEntry): boolean;
}

const isWorkbench = (window: GUIComponent): window is GUIComponent & Workbench => 'receiveUsedEquipment' in window;

/** Offers a used item to the shown workbenches, until one takes it. */
export function offerToWorkbench(entry: ItemEntry): boolean {
    if (!GEAR_TYPES.includes(entry.type)) return false;
    return [...UIManager.components.values()]
        .filter(isWorkbench)
        .filter((window) => window.isShown)
        .sort((a, b) => b.workbenchPriority - a.workbenchPriority)
        .some((window) => window.receiveUsedEquipment(entry));
}

const isReceiver = (window: GUIComponent): window is GUIComponent & InventoryStackReceiver =>
    'receiveInventoryItemStack' in window;

/** Offers a stack to the shown windows that take stacks, until one does. The registry is `UIManager.components`. */
export function routeInventoryItemStack(
    entry: ItemEntry | null | undefined,
    windows: ReadonlyMap<string, GUIComponent> | undefined,
): boolean {
    if (!entry || !windows) return false;
    const receivers = [...windows.values()].filter(isReceiver).filter((window) => window.isShown);
    return offerStack(entry, receivers);
}

function isOpen(place: Place): boolean {
    return WindowCatalogue.find(place)?.isShown ?? false;
}

/** Sends a whole stack on to an open window. */
export function transferItemToOtherUI(entry: ItemEntry, from: Place): void {
    if (from === 'Inventory' && routeInventoryItemStack(entry, UIManager.components)) return;
    const to = findNextPlace(from, isOpen);
    if (to) itemRequests.move(from, to, entry.index, countOf(entry));
}

/** Moves an item from one of these places to another. For a stack, the player says how many pieces move. */
export function moveItem(entry: ItemEntry, from: Place, to: Place): void {
    const lists = { Inventory: bag.carried, Storage: storage, CartItems: cart.items };
    askAmount(entry.count, (amount) => {
        if (isStillIn(lists[from], entry)) itemRequests.move(from, to, entry.index, amount);
    });
}

/** The rules for dropping items from the inventory, the storage or the cart on another of these three. */
export function listMoveRules(to: Place): DropRules<ItemEntry> {
    const takeFrom = (from: Place) => (entry: ItemEntry) => moveItem(entry, from, to);
    return Object.fromEntries(PLACES.filter((from) => from !== to).map((from) => [from, takeFrom(from)]));
}
