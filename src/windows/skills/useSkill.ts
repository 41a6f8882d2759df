import { type SkillRecord, SkillTargets } from './SkillRecord';
import { SkillTargetSelection } from './SkillTargetSelection/SkillTargetSelection';

/** Uses a skill on its owner, lets the player aim it, or both, as its type says. */
export function useSkill(
    skill: SkillRecord,
    level: number | undefined,
    useOnSelf: (skillId: number, level: number) => void,
): void {
    if (skill.type & SkillTargets.SELF) useOnSelf(skill.SKID, level || skill.level);
    skill.useLevel = level;
    if (!(skill.type & SkillTargets.TARGET)) return;
    SkillTargetSelection.append();
    SkillTargetSelection.set(skill, skill.type);
}
