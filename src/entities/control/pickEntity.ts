import { MouseState } from '../../core/input/MouseState';
import { graphicsSettings } from '../drawing/graphicsSettings';
import { sortByKeys } from '../drawing/sortByKeys';
import type { Entity } from '../Entity';
import { depthKey, entitySet, squaredDistance } from '../entitySet';
import { ObjectTypes } from '../entityTypes';
import { getPlayer } from '../getPlayer';
import { PickingPriority } from './PickingPriority';

/** The weight of a type. It is larger than any entity's depth, so that the type always counts before the distance. */
const PRIORITY_WEIGHT = 100;

/** Lists the entities in the order in which they are picked. */
const picking: Entity[] = [];
const pickingKeys: number[] = [];
let isSupport = false;
let wasSupport = false;

export function setSupportPicking(isOn: boolean): void {
    isSupport = isOn;
}

function sortForPicking(): void {
    if (!entitySet.isPickingOrderStale && isSupport === wasSupport) return;
    const priority = isSupport ? PickingPriority.Support : PickingPriority.Normal;
    const { list } = entitySet;
    picking.length = list.length;
    for (let i = 0; i < list.length; i++) {
        // The list runs from far to near.
        const entity = list[list.length - 1 - i];
        picking[i] = entity;
        pickingKeys[i] = depthKey(entity) - PRIORITY_WEIGHT * (priority[entity.objecttype] ?? 0);
    }
    sortByKeys(picking, pickingKeys);
    entitySet.isPickingOrderStale = false;
    wasSupport = isSupport;
}

/** A dead player can be picked, to be revived; what else dies cannot. */
function isPickable({ culled, remove_tick, action, ACTION, objecttype }: Entity): boolean {
    return !culled && !remove_tick && (action !== ACTION.DIE || objecttype === ObjectTypes.TYPE_PC);
}

function isUnderPointer({ boundingRect: { x1, y1, x2, y2 } }: Entity): boolean {
    const { x, y } = MouseState.screen;
    return x > x1 && x < x2 && y > y1 && y < y2;
}

/** Finds the entity under the pointer. With a condition, it is the first one there that meets it. */
export function pickEntity(isWanted?: (entity: Entity) => boolean): Entity | null {
    // Without a pointer there is nothing under it.
    if (MouseState.screen.x < 0) return null;
    sortForPicking();
    const center = graphicsSettings.performanceMode ? getPlayer() : undefined;
    const maxDistance = graphicsSettings.viewArea ** 2;
    for (const entity of picking) {
        const isInView = !center || squaredDistance(entity, center) <= maxDistance;
        if (isInView && isPickable(entity) && isUnderPointer(entity) && (isWanted?.(entity) ?? true)) return entity;
    }
    return null;
}
