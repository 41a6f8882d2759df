import type { EntityId } from '../../entities/entityTypes';
import type { EffectIdList } from '../effectTypes';
import { borrowedSkillEffects } from './skills/borrowedSkillEffects';
import { chosenSkillEffects } from './skills/chosenSkillEffects';
import { namedSkillEffects } from './skills/namedSkillEffects';
import { specialSkillEffects } from './skills/specialSkillEffects';

/**
 * The effects of a skill at each of its moments. They are shown on the target, or on the caster where the field's name
 * says so.
 */
export interface SkillEffectRecord {
    /** The effects that are shown on the caster when the cast begins. */
    beginCastEffectId?: EffectIdList;
    /** The effects that are shown when the skill takes effect. A function chooses them by the caster. */
    effectId?: EffectIdList | ((casterAID: EntityId | null | undefined) => EffectIdList);
    effectIdOnCaster?: EffectIdList;
    beforeHitEffectId?: EffectIdList;
    beforeHitEffectIdOnCaster?: EffectIdList;
    hitEffectId?: EffectIdList;
    hitEffectIdOnCaster?: EffectIdList;
    releaseEffectId?: EffectIdList;
    successEffectId?: EffectIdList;
    successEffectIdOnCaster?: EffectIdList;
    /** Not shown from this table: the effect of a ground unit depends on the unit's type. */
    groundEffectId?: EffectIdList;
    hideCastBar?: boolean;
    hideCastAura?: boolean;
}

export type SkillEffectRows = Record<number, SkillEffectRecord | undefined>;

/** The effects of all skills, by skill id. The effect data file adds to these records when the database loads. */
export const SkillEffectTable: SkillEffectRows = { ...specialSkillEffects, ...namedSkillEffects };

/** Returns the record of a skill, after creating an empty one if there is none. */
export function openSkillRecord(skillId: number): SkillEffectRecord {
    SkillEffectTable[skillId] ??= {};
    return SkillEffectTable[skillId];
}

for (const [skillId, chosen] of Object.entries(chosenSkillEffects))
    Object.assign(openSkillRecord(Number(skillId)), chosen);

// The skills share one record, so that effects added to it later show for all of them.
for (const [lender, borrowers] of Object.entries(borrowedSkillEffects)) {
    for (const skillId of borrowers) SkillEffectTable[skillId] = openSkillRecord(Number(lender));
}
