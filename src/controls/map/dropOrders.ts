import { Session } from '../../core/state/Session';

/** The player takes over: nobody is followed any more, and nothing waits for the end of an earlier walk. */
export function dropOrders(): void {
    Session.moveAction = undefined;
    Session.autoFollow = false;
}
