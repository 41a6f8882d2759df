import { getPlayer } from '../../entities/getPlayer';

/** The player's own job, whatever mount or costume is shown; undefined off the map. */
export function getPlayerJob(): number | undefined {
    const player = getPlayer();
    if (!player) return undefined;
    const ownJob = Number(player._job);
    return ownJob >= 0 ? ownJob : Number(player.job);
}
