import type { EntityId } from '../../entities/entityTypes';
import type { EffectIdList } from '../effectTypes';
import { borrowedSkillEffects } from './skills/borrowedSkillEffects';
import { chosenSkillEffects } from './skills/chosenSkillEffects';
import { namedSkillEffects } from './skills/namedSkillEffects';
import { specialSkillEffects } from './skills/specialSkillEffects';

/** What a skill shows at each of its moments: on the target, or on the caster where the name says so. */
export interface SkillEffectRecord {
    /** On the caster. */
    beginCastEffectId?: EffectIdList;
    /** When the skill takes effect; a function chooses by the caster. */
    effectId?: EffectIdList | ((casterAID: EntityId | null | undefined) => EffectIdList);
    effectIdOnCaster?: EffectIdList;
    beforeHitEffectId?: EffectIdList;
    beforeHitEffectIdOnCaster?: EffectIdList;
    hitEffectId?: EffectIdList;
    hitEffectIdOnCaster?: EffectIdList;
    releaseEffectId?: EffectIdList;
    successEffectId?: EffectIdList;
    successEffectIdOnCaster?: EffectIdList;
    /** Never shown from here: a ground unit's effect goes by the type of the unit. */
    groundEffectId?: EffectIdList;
    hideCastBar?: boolean;
    hideCastAura?: boolean;
}

export type SkillEffectRows = Record<number, SkillEffectRecord | undefined>;

/** By skill id. The effect data file adds to the records as the database loads. */
export const SkillEffectTable: SkillEffectRows = { ...specialSkillEffects, ...namedSkillEffects };

/** Makes an empty one for a skill that has none. */
export function openSkillRecord(skillId: number): SkillEffectRecord {
    SkillEffectTable[skillId] ??= {};
    return SkillEffectTable[skillId];
}

for (const [skillId, chosen] of Object.entries(chosenSkillEffects))
    Object.assign(openSkillRecord(Number(skillId)), chosen);

// The very record, not a copy: what is added to it later shows for all.
for (const [lender, borrowers] of Object.entries(borrowedSkillEffects)) {
    for (const skillId of borrowers) SkillEffectTable[skillId] = openSkillRecord(Number(lender));
}
