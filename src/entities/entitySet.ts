import type { Entity } from './Entity';
import type { EntityId } from './entityTypes';

/** The entities of the current map, shared by the modules that manage, cull, pick and search them. */
export const entitySet = {
    /** All entities in drawing order, the farthest first. */
    list: [] as Entity[],
    byGID: new Map<EntityId, Entity>(),
    isRenderOrderStale: false,
    isPickingOrderStale: false,
};

/**
 * The number by which entities are sorted. Depths are changed by up to a tenth of a unit, so that entities side by side
 * keep their order from frame to frame.
 */
export function depthKey({ depth, GID }: Entity): number {
    return depth + (typeof GID === 'number' ? (GID % 100) / 1000 : 0);
}

export function squaredDistance(a: Entity, b: Entity): number {
    const dx = a.position[0] - b.position[0];
    const dy = a.position[1] - b.position[1];
    return dx * dx + dy * dy;
}
