import { ConfigStore } from '../../core/state/ConfigStore';
import { EffectIds } from '../../db/tables/skills/EffectIds';
import { MapPreferences } from '../../preferences/MapPreferences';
import type { Entity } from '../Entity';

/** The part of the effect system that the aura and the drop glow use. */
export interface EffectSpawner {
    spam(request: {
        ownerAID: number | string;
        position: ArrayLike<number>;
        effectId: number;
        persistent?: boolean;
    }): void;
    remove(effectClass: null, ownerAID: number | string, effectIds: readonly number[]): void;
}

const { EF_LEVEL99, EF_LEVEL99_2, EF_LEVEL99_3 } = EffectIds;
const REDUCED_AURA = [EF_LEVEL99_3];
const FULL_AURA = [EF_LEVEL99, EF_LEVEL99_2, EF_LEVEL99_3];
const AURA_LEVEL = 99;
/** The value of the aura preference that reduces the aura to a single effect. */
const REDUCED = 1;

function getAuraLevel(): number {
    const aura = ConfigStore.getServer()?.aura as { readonly defaultLv?: number } | undefined;
    return aura?.defaultLv ?? AURA_LEVEL;
}

/** The glow of a character of a high level. */
export class EntityAura {
    readonly entity: Entity;
    isLoaded = false;
    /** The aura preference that the effects were made for. */
    lastAuraState = 0;

    constructor(entity: Entity) {
        this.entity = entity;
    }

    /** Shows, changes or removes the aura, as level, preference and visibility want it now. */
    load(effectManager: EffectSpawner): void {
        const { entity } = this;
        const { aura } = MapPreferences;
        if (aura <= 0 || entity.clevel < getAuraLevel()) {
            if (this.isLoaded) {
                this.remove(effectManager);
                this.lastAuraState = aura;
            }
            return;
        }
        if (!entity.isVisible()) {
            this.remove(effectManager);
            return;
        }
        if (this.isLoaded && this.lastAuraState !== aura) this.remove(effectManager);
        if (this.isLoaded) return;
        for (const effectId of aura === REDUCED ? REDUCED_AURA : FULL_AURA) {
            effectManager.spam({ ownerAID: entity.GID, position: entity.position, effectId });
        }
        this.isLoaded = true;
        this.lastAuraState = aura;
    }

    remove(effectManager: EffectSpawner): void {
        effectManager.remove(null, this.entity.GID, FULL_AURA);
        this.free();
    }

    /** Forgets the effects without removing them. The code that removes the entity does that. */
    free(): void {
        this.isLoaded = false;
    }
}
