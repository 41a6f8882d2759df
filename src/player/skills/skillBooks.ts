import { spans } from '../../core/state/spans';
import { SKID } from '../../db/tables/skills/SKID';
import { guild } from '../company/guild';
import { SkillBook } from './SkillBook';
import type { SkillRecord } from './SkillRecord';

export const playerSkills = new SkillBook({ learnsByUpdate: true });
export const homunculusSkills = new SkillBook();
export const mercenarySkills = new SkillBook();
export const guildSkills = new SkillBook({ mayRaise: () => guild.isLed });

export const skillBooks: readonly SkillBook[] = [playerSkills, homunculusSkills, mercenarySkills, guildSkills];

export const isGuildSkill = (skillId: number): boolean => skillId >= SKID.GD_APPROVAL && skillId <= SKID.GD_LAST;

/** The book in which a skill stands, by the range of its id. */
export function findSkillBook(skillId: number): SkillBook {
    if (isGuildSkill(skillId)) return guildSkills;
    if (skillId >= SKID.HOMUN_BEGIN && skillId <= SKID.HOMUN_LAST) return homunculusSkills;
    if (skillId >= SKID.MERCENARY_BEGIN && skillId <= SKID.MERCENARY_LAST) return mercenarySkills;
    return playerSkills;
}

/** Finds a skill in the books of the player, the companions and the guild. */
export const findSkill = (skillId: number): SkillRecord | undefined => findSkillBook(skillId).owned.get(skillId);

spans.stay.onEnd(() => {
    for (const book of skillBooks) book.clear();
});
