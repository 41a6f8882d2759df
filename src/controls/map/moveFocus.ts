import type { Entity } from '../../entities/Entity';
import { EntityManager } from '../../entities/EntityManager';

/** Selects another entity as the target. */
export function moveFocus(entity: Entity): void {
    const focused = EntityManager.getFocusEntity();
    if (focused === entity) return;
    // `onFocusEnd` must run while the entity still has the focus: only then does it cancel the attack.
    focused?.onFocusEnd();
    EntityManager.setFocusEntity(null);
    entity.onFocus();
    EntityManager.setFocusEntity(entity);
}
