import { Session } from '../../core/state/Session';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { bag } from './bag';

/** A reason why the player can't drop items on the ground. */
interface DropObstacle {
    /** The text for the phone's dialog. */
    readonly reason: string;
    /**
     * What the player is told after dragging an item onto the map: a text, or the number of a message of the game.
     * Without it, nothing is said.
     */
    readonly message?: number | string;
}

const BLOCKED: DropObstacle = { reason: 'Finish the current dialog or reconnect before dropping items.' };
const LOCKED: DropObstacle = {
    reason: 'Item dropping is locked. Open Inventory and tap its padlock to unlock it.',
};
const EQUIPMENT: DropObstacle = { reason: 'Close the Equipment window before dropping items.', message: 189 };
const WORN_REASON = 'Unequip this item before dropping it.';
const WORN: DropObstacle = { reason: WORN_REASON, message: WORN_REASON };

interface DropMoment {
    /** A game dialog or a lost connection keeps the player from acting. */
    readonly isBlocked?: boolean;
    readonly isEquipmentShown: boolean;
    /** The item to drop. The phone's dialog also asks before one is chosen. */
    readonly item?: ItemEntry;
}

/**
 * Lists what keeps the player from dropping items on the ground now, the most important reason first. The map and the
 * phone's dialog both use this list, so a new rule is added only here.
 */
export function listDropObstacles({ isBlocked = false, isEquipmentShown, item }: DropMoment): readonly DropObstacle[] {
    // A player who can't act at all needs no other reason.
    if (isBlocked || Session.FreezeUI) return [BLOCKED];
    return [
        ...(bag.locks.itemlock ? [LOCKED] : []),
        ...(isEquipmentShown ? [EQUIPMENT] : []),
        ...(item?.equipped ? [WORN] : []),
    ];
}
