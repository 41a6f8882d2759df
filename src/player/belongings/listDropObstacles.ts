import { Session } from '../../core/state/Session';
import { bag } from './bag';

/** Something that keeps the player from throwing things on the ground. */
interface DropObstacle {
    /** What the phone's dialog says about it. */
    readonly reason: string;
    /** The number of the game's message for an item that was dragged onto the map. Without one, nothing is said. */
    readonly message?: number;
}

const BLOCKED: DropObstacle = { reason: 'Finish the current dialog or reconnect before dropping items.' };
const LOCKED: DropObstacle = {
    reason: 'Item dropping is locked. Open Inventory and tap its padlock to unlock it.',
};
const EQUIPMENT: DropObstacle = { reason: 'Close the Equipment window before dropping items.', message: 189 };

interface DropMoment {
    /** A game dialog or a lost connection keeps the player from acting. */
    readonly isBlocked?: boolean;
    readonly isEquipmentShown: boolean;
}

/**
 * What keeps the player from throwing things on the ground now, the weightiest first. The map and the phone's dialog ask
 * this, so a new rule needs only its line here.
 */
export function listDropObstacles({ isBlocked = false, isEquipmentShown }: DropMoment): readonly DropObstacle[] {
    // While the player can't act at all, nothing else matters.
    if (isBlocked || Session.FreezeUI) return [BLOCKED];
    return [...(bag.locks.itemlock ? [LOCKED] : []), ...(isEquipmentShown ? [EQUIPMENT] : [])];
}
