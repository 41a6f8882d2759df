import { Session } from '../core/state/Session';
import type { Entity } from './Entity';
import { EntityFields } from './EntityFields';

/** Compares with the base class, because this module must not import `Entity`, which imports it. */
const isEntity = (value: unknown): value is Entity => value instanceof EntityFields;

/** The player's own entity, while there is one. */
export function getPlayer(): Entity | undefined {
    const player: unknown = Session.Entity;
    return isEntity(player) ? player : undefined;
}
