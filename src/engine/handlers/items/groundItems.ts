import { Session } from '../../../core/state/Session';
import { getItemName } from '../../../db/lookups/items/getItemName';
import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { forgetOrder, WALK_ANSWER_MS } from '../../../entities/control/requestAfterWalk';
import { getAnsweredItem, isPickUp } from '../../../entities/control/sendPickUp';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { bag } from '../../../player/belongings/bag';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { TickTimers } from '../../../renderer/frame/TickTimers';
import { WalkGrid } from '../../../renderer/map/grid/WalkGrid';
import { ItemObtain } from '../../../windows/items/ItemObtain/ItemObtain';
import { GroundItemObject } from './GroundItemObject';
import { toEntry } from './itemLists';

const { ZC } = PACKET;

const MESSAGE = { CANNOT_TAKE: 53, OBTAINED: 153 };
const SUB_CELLS = 12;
const FALL_HEIGHT = 5;

type GroundItem = PacketOf<typeof ZC.ITEM_ENTRY> & Partial<PacketOf<typeof ZC.ITEM_FALL_ENTRY3>>;

function place(item: GroundItem, height: number): void {
    const { ITAID, ITID, IsIdentified, count, dropeffectmode, showdropeffect } = item;
    const x = item.xPos - 0.5 + item.subX / SUB_CELLS;
    const y = item.yPos - 0.5 + item.subY / SUB_CELLS;
    const z = WalkGrid.getCellHeight(x, y) + height;
    GroundItemObject.add(ITAID, ITID, IsIdentified, count, x, y, z, dropeffectmode, showdropeffect);
}

/** The item on the ground that the player got last. */
let takenItem: number | undefined;

const tellRefusal = () => addChatMessage(MESSAGE.CANNOT_TAKE, ChatType.ERROR, { filter: ChatFilter.ITEM });

/**
 * Tells that an item can't be picked up. One that is only too far away is asked for again after the walk to it, so the
 * refusal counts only if no walk begins.
 */
function onRefusal(): void {
    const item = getAnsweredItem();
    // On a slow line, the player may have asked for an item again before it came.
    if (item && item === takenItem && !EntityManager.get(item)) return;
    const errand = Session.moveAction;
    const isAskedAgain = isPickUp(errand) && (item === undefined || errand.ITAID === item);
    if (!isAskedAgain) {
        tellRefusal();
        return;
    }
    const walk = getPlayer()?.walk;
    const lastArrival = walk?.arrival;
    const tellIfStuck = () => {
        const hasWalked = walk?.total !== 0 || walk.arrival !== lastArrival;
        if (Session.moveAction === errand && !hasWalked) tellRefusal();
    };
    TickTimers.setTimeout(tellIfStuck, WALK_ANSWER_MS);
}

/** Adds an item that the player got, from the ground or elsewhere. */
function onPickUp({ result, ...item }: ItemEntry & { readonly count: number; readonly result: number }): void {
    if (result !== 0) {
        onRefusal();
        return;
    }
    takenItem = getAnsweredItem();
    ItemObtain.show();
    ItemObtain.set(item);
    const name = getItemName(item, { showItemOptions: false, plainText: true });
    addChatMessage(MESSAGE.OBTAINED, ChatType.BLUE, { values: [name, item.count], filter: ChatFilter.ITEM });
    bag.addItem(toEntry(item));
}

function onDisappear({ ITAID }: PacketOf<typeof ZC.ITEM_DISAPPEAR>): void {
    GroundItemObject.remove(ITAID);
    const errand = Session.moveAction;
    if (!isPickUp(errand) || errand.ITAID !== ITAID) return;
    // The player may have got the item on the way to it. If somebody else has it, the server's refusal will tell so, but
    // a joystick that is released must not lead back to its place.
    if (ITAID === takenItem) Session.moveAction = undefined;
    else forgetOrder();
}

export const listGroundItemHooks = (): PacketHook[] => [
    handle(ZC.ITEM_ENTRY, (item) => place(item, 0)),
    handle([ZC.ITEM_FALL_ENTRY, ZC.ITEM_FALL_ENTRY2, ZC.ITEM_FALL_ENTRY3], (item) => place(item, FALL_HEIGHT)),
    handle(ZC.ITEM_DISAPPEAR, onDisappear),
    handle([ZC.ITEM_PICKUP_ACK, ZC.ITEM_PICKUP_ACK2, ZC.ITEM_PICKUP_ACK3, ZC.ITEM_PICKUP_ACK5], onPickUp),
    handle([ZC.ITEM_PICKUP_ACK6, ZC.ITEM_PICKUP_ACK7, ZC.ITEM_PICKUP_ACK8], onPickUp),
];
