import { EFST_IDs } from '../../db/tables/skills/EFST_IDs';
import { SKID } from '../../db/tables/skills/SKID';
import { listSkillNames } from './listSkillNames';

const withoutGaps = (name: string) => name.replaceAll('_', '');

/** The status that a skill brings, as far as it goes by the skill's name: ANGELUS for AL_ANGELUS. */
export function findSkillStatus(skillId: number): number | undefined {
    const key = Object.keys(SKID).find((name) => SKID[name as keyof typeof SKID] === skillId);
    if (!key) return undefined;
    const statuses = new Map(Object.entries(EFST_IDs).map(([name, id]) => [withoutGaps(name), id]));
    const name = listSkillNames(key)
        .map(withoutGaps)
        .find((each) => statuses.has(each));
    return name === undefined ? undefined : statuses.get(name);
}
