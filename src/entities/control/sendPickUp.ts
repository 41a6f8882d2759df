import type { SessionRequest } from '../../core/state/Session';
import { canAskWhatIsHandled, onceHandled } from '../../network/keepAlive';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';

/** A request for an item on the ground. */
interface PickUp extends SessionRequest {
    /** The item's id on the map. */
    readonly ITAID: number;
}

/** The items that the server has yet to answer for, in the order of the requests. */
const unanswered: number[] = [];

export const isPickUp = (request: SessionRequest | undefined): request is PickUp =>
    request instanceof PACKET.CZ.ITEM_PICKUP;

export function sendPickUp(request: PickUp): void {
    NetworkManager.sendPacket(request);
    if (!canAskWhatIsHandled()) return;
    unanswered.push(request.ITAID);
    onceHandled(() => unanswered.shift());
}

/**
 * The item that an answer to a pick-up is about, while that answer is handled. It names no item, but the server answers
 * in order. Undefined if this can't be told.
 */
export const getAnsweredItem = (): number | undefined => unanswered[0];
