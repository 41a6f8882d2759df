import { Session } from '../../../core/state/Session';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';

/** Of a unit that has left view. */
const NO_ID = -1;

/**
 * To be called when a packet has the player on the map: one that was told to vanish, with no other map to follow, would
 * stay unseen and never walk again.
 */
export function recallPlayer(): void {
    const player = getPlayer();
    if (player?.GID !== NO_ID) return;
    player.GID = Session.AID;
    EntityManager.add(player);
}
