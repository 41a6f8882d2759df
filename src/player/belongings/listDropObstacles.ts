import { Session } from '../../core/state/Session';
import { bag } from './bag';

/** Why nothing can be thrown on the ground: the game takes no input, the inventory is locked, or the equipment is open. */
export type DropObstacle = 'blocked' | 'locked' | 'equipment';

interface DropMoment {
    /** A game dialog or a lost connection keeps the player from acting. */
    readonly isBlocked?: boolean;
    readonly isEquipmentShown: boolean;
}

/** What keeps the player from throwing things on the ground now, the weightiest first. */
export function listDropObstacles({ isBlocked = false, isEquipmentShown }: DropMoment): readonly DropObstacle[] {
    const obstacles = {
        blocked: isBlocked || Session.FreezeUI,
        locked: bag.locks.itemlock,
        equipment: isEquipmentShown,
    };
    return (Object.keys(obstacles) as DropObstacle[]).filter((obstacle) => obstacles[obstacle]);
}
