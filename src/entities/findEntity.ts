import { graphicsSettings } from './drawing/graphicsSettings';
import type { Entity } from './Entity';
import { entitySet, squaredDistance } from './entitySet';
import { findPathTo } from './motion/findPathTo';
import { MAX_WALK_CELLS } from './motion/WalkState';

/** The radius of the search in cells, unless performance mode sets another. */
const RADIUS = 20;
const RANGE = 1;

const path = new Int16Array(MAX_WALK_CELLS * 2);

/** Living entities of exactly this type that are near `from`. */
function isCandidate(entity: Entity, from: Entity, objecttype: number): boolean {
    const radius = graphicsSettings.performanceMode ? graphicsSettings.viewArea : RADIUS;
    return (
        entity.objecttype === objecttype &&
        entity.GID !== from.GID &&
        entity.action !== entity.ACTION.DIE &&
        !entity.remove_tick &&
        squaredDistance(entity, from) <= radius ** 2
    );
}

export function findClosestEntity(from: Entity, objecttype: number): Entity | false {
    let closest: Entity | false = false;
    let shortest = Number.POSITIVE_INFINITY;
    for (const entity of entitySet.list) {
        // No path is shorter than the straight line, so entities farther away than the best path need no search.
        if (!isCandidate(entity, from, objecttype) || squaredDistance(entity, from) >= shortest ** 2) continue;
        const length = findPathTo(entity, from, RANGE, path);
        if (length > 0 && length < shortest) {
            closest = entity;
            shortest = length;
        }
    }
    return closest;
}

export function findLowestHpEntity(from: Entity, objecttype: number): Entity | null {
    let weakest: Entity | null = null;
    for (const entity of entitySet.list) {
        const { hp } = entity.life;
        if (hp > 0 && isCandidate(entity, from, objecttype) && hp < (weakest?.life.hp ?? Number.POSITIVE_INFINITY)) {
            weakest = entity;
        }
    }
    return weakest;
}
