import { clock } from '../core/clock';
import type { Entity } from './Entity';
import { EntityManager } from './EntityManager';
import { ObjectTypes, VanishReasons } from './entityTypes';
import { getPlayer } from './getPlayer';

const OUT_OF_SIGHT_MS = 1000;
const DEAD_MS = 5000;

function leave(entity: Entity, delayMs: number): void {
    EntityManager.endFocus(entity);
    entity.clean();
    entity.remove_tick = clock.now();
    entity.remove_delay = delayMs;
}

/**
 * Shows the death of an entity. Dead players, and the wolves that accompany hunters, stay on the ground until they are
 * revived or leave. Others disappear after a while. A falcon never falls.
 */
function die(entity: Entity): void {
    const { objecttype } = entity;
    if (objecttype === ObjectTypes.TYPE_FALCON) return;
    const isPlayer = objecttype === ObjectTypes.TYPE_PC || entity === getPlayer(); // also in a monster's shape
    entity.pose.fall();
    if (!isPlayer && objecttype !== ObjectTypes.TYPE_WUG) leave(entity, DEAD_MS);
}

export function removeEntity(entity: Entity, reason?: number): void {
    if (reason === VanishReasons.DEAD) die(entity);
    else leave(entity, reason === VanishReasons.OUTOFSIGHT ? OUT_OF_SIGHT_MS : 0);
}
