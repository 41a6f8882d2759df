import { bag } from '../../player/belongings/bag';
import { isStillIn } from '../../player/belongings/HeldItem';
import { listDropObstacles } from '../../player/belongings/listDropObstacles';
import { addChatMessage } from '../../player/chat/addChatMessage';
import { chatLog } from '../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../player/chat/lineKinds';
import { askItemAmount } from '../../ui/drag/askItemAmount';
import { takeDrop } from '../../ui/drag/DragPayload';
import { hasLostGoal } from '../../ui/drag/hasLostGoal';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { WindowCatalogue } from '../../windows/WindowCatalogue';
import { MapControl } from './MapControl';

/** Handles what is dragged onto the map: an inventory item is thrown on the ground, anything else is ignored. */
export function dropOnMap(event: DragEvent): void {
    const payload = takeDrop(event);
    if (!payload) return;
    // The browser reports no `mouseleave` during a drag, so the window would still believe that the pointer is on it.
    WindowCatalogue.find(payload.from)?._host?.dispatchEvent(new MouseEvent('mouseleave'));
    const { data } = payload;
    if (payload.type !== 'item' || payload.from !== 'Inventory' || data?.index === undefined) return;
    if (hasLostGoal(event)) return;
    const { index } = data;
    const dropped = bag.carried.get(index);
    const obstacles = listDropObstacles({ isEquipmentShown: Equipment.isShown, item: dropped });
    for (const { message } of obstacles) {
        if (typeof message === 'string') chatLog.add(message, ChatType.ERROR, ChatFilter.ITEM);
        else if (message) addChatMessage(message, ChatType.ERROR, { filter: ChatFilter.ITEM });
    }
    if (obstacles.length > 0) return;
    askItemAmount(data, (amount) => {
        if (!dropped || isStillIn(bag.carried, dropped)) MapControl.onRequestDropItem(index, amount);
    });
}
