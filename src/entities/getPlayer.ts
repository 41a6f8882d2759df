import { Session } from '../core/state/Session';
import { Entity } from './Entity';

/** The player's own entity, while there is one. */
export function getPlayer(): Entity | undefined {
    const player: unknown = Session.Entity;
    return player instanceof Entity ? player : undefined;
}
