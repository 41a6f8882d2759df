import { Session } from '../../../core/state/Session';
import { EntityManager } from '../../../entities/EntityManager';
import { getPlayer } from '../../../entities/getPlayer';

/** The id of a unit that has left the view. */
const NO_ID = -1;

/**
 * Puts the player's character back on the map. To be called when a packet shows it there: after a packet that removed
 * it, with no change of map, it would stay invisible and unable to walk.
 */
export function recallPlayer(): void {
    const player = getPlayer();
    if (player?.GID !== NO_ID) return;
    player.GID = Session.AID;
    EntityManager.add(player);
}
