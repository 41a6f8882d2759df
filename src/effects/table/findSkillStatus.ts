import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { SKID } from '../../db/tables/skills/SKID';
import { listSkillNames } from './listSkillNames';

const withoutGaps = (name: string) => name.replaceAll('_', '');
const STATUSES = new Map(Object.entries(EFST_IDs).map(([name, id]) => [withoutGaps(name), id]));

/** Finds the status that a skill causes by comparing their names: the skill AL_ANGELUS causes ANGELUS. */
export function findSkillStatus(skillId: number): number | undefined {
    const key = Object.keys(SKID).find((name) => SKID[name as keyof typeof SKID] === skillId) ?? '';
    const name = listSkillNames(key)
        .map(withoutGaps)
        .find((each) => STATUSES.has(each));
    return name === undefined ? undefined : STATUSES.get(name);
}
