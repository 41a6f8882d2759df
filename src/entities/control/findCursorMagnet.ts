import { ControlsPreferences } from '../../preferences/ControlsPreferences';
import type { Entity } from '../Entity';
import { EntityManager } from '../EntityManager';
import { ObjectTypes, type ScreenRectangle } from '../entityTypes';

function isMagnetic({ objecttype }: Entity): boolean {
    switch (objecttype) {
        case ObjectTypes.TYPE_MOB:
        case ObjectTypes.TYPE_NPC_ABR:
        case ObjectTypes.TYPE_NPC_BIONIC:
            return ControlsPreferences.snap;
        case ObjectTypes.TYPE_ITEM:
            return ControlsPreferences.itemsnap;
        default:
            return false;
    }
}

/** The place of the entity under the pointer, if the player wants the cursor to snap to entities of this kind. */
export function findCursorMagnet(): ScreenRectangle | undefined {
    const entity = EntityManager.getOverEntity();
    return entity && isMagnetic(entity) ? entity.boundingRect : undefined;
}
