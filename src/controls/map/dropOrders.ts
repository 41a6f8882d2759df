import { Session } from '../../core/state/Session';

/** Cancels following and whatever was to happen at the end of a walk, since the player now acts by hand. */
export function dropOrders(): void {
    Session.moveAction = undefined;
    Session.autoFollow = false;
}
