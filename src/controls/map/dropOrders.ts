import { Session } from '../../core/state/Session';
import { forgetOrder } from '../../entities/control/requestAfterWalk';
import { targetSwitches } from './targetSwitches';

/** Cancels following and whatever was to happen at the end of a walk, since the player now acts by hand. */
export function dropOrders(): void {
    Session.moveAction = undefined;
    forgetOrder();
    if (Session.autoFollow) targetSwitches.set({ autoFollow: false });
}
