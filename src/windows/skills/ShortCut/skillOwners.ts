/*
 * Finds the window that is responsible for a skill id, so that a caller can work with the skill
 * without knowing whose it is. Guild and companion skills are recognised by their range of ids,
 * and what remains goes to the character's own window.
 */
import { SKID } from '../../../db/tables/skills/SKID';
import { Guild } from '../../social/Guild/Guild';
import { SkillListHOM, SkillListMER } from '../SkillList/CompanionSkillLists';
import { SkillList } from '../SkillList/SkillList';
import type { SkillListWindow } from '../SkillList/SkillListWindow';

type SkillOwner = Pick<SkillListWindow, 'useSkillID' | 'getSkillById' | 'onUpdateSkill'>;

export const isGuildSkill = (skillId: number): boolean => skillId >= SKID.GD_APPROVAL && skillId <= SKID.GD_LAST;

/** The windows that hold skills. */
export const listSkillOwners = (): readonly SkillOwner[] => [SkillList, SkillListHOM, SkillListMER, Guild];

/** The window that holds a skill, by the range of its id. */
export function findSkillOwner(skillId: number): SkillOwner | undefined {
    if (isGuildSkill(skillId)) return Guild;
    if (skillId >= SKID.HOMUN_BEGIN && skillId <= SKID.HOMUN_LAST) return SkillListHOM;
    if (skillId >= SKID.MERCENARY_BEGIN && skillId <= SKID.MERCENARY_LAST) return SkillListMER;
    // An id outside the three ranges ends here, so the order of the checks above matters only if
    // ranges overlap.
    return SkillList.getUI();
}
