import { EffectIds } from '../../db/tables/skills/EffectIds';
import type { Entity } from '../Entity';
import type { EffectSpawner } from './EntityAura';

/** Distance of the glow from the item, in units of the item's height. */
const HEIGHT_OFFSET = -7.5;

/** The glows, by the number of the colour in the item packet. */
const GLOWS = [
    EffectIds.DROPEFFECT_PINK,
    EffectIds.DROPEFFECT_BLUE,
    EffectIds.DROPEFFECT_YELLOW,
    EffectIds.DROPEFFECT_PURPLE,
    EffectIds.DROPEFFECT_GREEN,
    EffectIds.DROPEFFECT_RED,
];

/** The glow over an item on the ground that is worth noticing. */
export class EntityDropEffect {
    readonly entity: Entity;
    isLoaded = false;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    /** Shows the glow, but only once. A colour without an entry in the table shows none. */
    load(effectManager: EffectSpawner, color: number): void {
        const { entity } = this;
        const effectId = GLOWS[color];
        if (effectId === undefined) return;
        if (!entity.isVisible()) {
            this.remove(effectManager);
            return;
        }
        if (this.isLoaded) return;
        const [x, y, height] = entity.position;
        const position = [x, y, height + HEIGHT_OFFSET];
        effectManager.spam({ ownerAID: entity.GID, position, effectId, persistent: true });
        this.isLoaded = true;
    }

    remove(effectManager: EffectSpawner): void {
        effectManager.remove(null, this.entity.GID, GLOWS);
        this.free();
    }

    /** Forgets the effect without removing it. The code that removes the entity does that. */
    free(): void {
        this.isLoaded = false;
    }
}
