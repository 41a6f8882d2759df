import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { SKID } from '../../db/tables/skills/SKID';
import { listSkillNames } from './listSkillNames';

const withoutGaps = (name: string) => name.replaceAll('_', '');
const STATUSES = new Map(Object.entries(EFST_IDs).map(([name, id]) => [withoutGaps(name), id]));

/** The status that a skill brings, as far as it goes by the skill's name: ANGELUS for AL_ANGELUS. */
export function findSkillStatus(skillId: number): number | undefined {
    const key = Object.keys(SKID).find((name) => SKID[name as keyof typeof SKID] === skillId) ?? '';
    const name = listSkillNames(key)
        .map(withoutGaps)
        .find((each) => STATUSES.has(each));
    return name === undefined ? undefined : STATUSES.get(name);
}
