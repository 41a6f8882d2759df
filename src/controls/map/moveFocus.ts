import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';

/** Moves the lock-on to an entity. */
export function moveFocus(entity: Entity): void {
    const focused = EntityManager.getFocusEntity();
    if (focused === entity) return;
    // It calls the attack off only as long as it has the focus.
    focused?.onFocusEnd();
    EntityManager.setFocusEntity(null);
    entity.onFocus();
    EntityManager.setFocusEntity(entity);
}
