import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { EffectManager } from '../../../effects/EffectManager';
import type { EffectId, EffectIdList, EffectRequest } from '../../../effects/effectTypes';
import type { Entity } from '../../../entities/Entity';
import type { EntityId } from '../../../entities/entityTypes';

export const SPIRIT_SPHERES: readonly EffectId[] = [
    EffectIds.EF_CHOOKGI,
    EffectIds.EF_CHOOKGI2,
    EffectIds.EF_CHOOKGI3,
    EffectIds.EF_CHOOKGI_N,
];
export const WARLOCK_SPHERES = 'temporary_warlock_sphere';

/** Starts an effect that belongs to a unit and follows it. */
export function showEffect({ GID, position }: Entity, effectId: EffectId, request?: EffectRequest): void {
    EffectManager.spam({ effectId, ownerAID: GID, position, ...request });
}

/** Ends some or all effects of a unit. */
export function removeEffects(ownerAID: EntityId, effectIds?: EffectIdList): void {
    EffectManager.remove(null, ownerAID, effectIds);
}
