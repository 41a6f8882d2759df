import { Session } from '../../core/state/Session';
import { DBManager } from '../../db/DBManager';
import { askItemAmount } from '../../ui/drag/askItemAmount';
import { takeDrop } from '../../ui/drag/DragPayload';
import { findWindow } from '../../ui/window/findWindow';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { findInventory } from '../gamepad/HotkeyWindows';
import { MapControl } from './MapControl';

const CLOSE_EQUIPMENT_FIRST = 189;

interface ChatWindow extends GUIComponent {
    readonly TYPE: { readonly ERROR: number };
    readonly FILTER: { readonly ITEM: number };
    addText(text: string, type: number, filter: number): void;
}

/** The player has locked the inventory, which its first layout doesn't know. */
function isInventoryLocked(): boolean {
    const inventory = findInventory();
    return inventory?.name !== 'InventoryV0' && inventory?.itemlock === true;
}

/** Throws an inventory item that is dropped on the map onto the ground; other things are taken and ignored. */
export function dropOnMap(event: DragEvent): void {
    const payload = takeDrop(event);
    if (!payload) return;
    // The pointer left the window during the drag, when it sends no events.
    findWindow(payload.from)?._host?.dispatchEvent(new MouseEvent('mouseleave'));
    const { data } = payload;
    if (payload.type !== 'item' || payload.from !== 'Inventory' || data?.index === undefined) return;
    if (Session.FreezeUI) return;
    if (findWindow('Equipment')?.ui?.is(':visible')) {
        const chat = findWindow<ChatWindow>('ChatBox');
        chat?.addText(DBManager.getMessage(CLOSE_EQUIPMENT_FIRST), chat.TYPE.ERROR, chat.FILTER.ITEM);
        return;
    }
    const { index } = data;
    if (!isInventoryLocked()) askItemAmount(data, (amount) => MapControl.onRequestDropItem(index, amount));
}
