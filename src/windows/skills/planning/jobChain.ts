import type { SkillInfoRecord, SkillRequirement } from '../../../db/tables/skills/SkillInfo';
import { SkillTreeCanonicalJob, type SkillTreeRecord } from '../../../db/tables/skills/SkillTree';

export type SkillTrees = Readonly<Partial<Record<number, SkillTreeRecord>>>;
export type SkillInfos = Readonly<Partial<Record<number, SkillInfoRecord>>>;

/** The job and the jobs before it. Each is listed only once, because a game's trees may contain loops. */
export function getJobChain(job: number | undefined, trees: SkillTrees): number[] {
    const chain: number[] = [];
    for (let link = job; link !== undefined && !chain.includes(link); link = trees[link]?.beforeJob ?? undefined) {
        chain.push(link);
    }
    return chain;
}

/**
 * Of the given keys, finds the one for the job itself or else for the latest job before it. A key may also be the id of
 * another form of that job.
 */
export function resolveJobKey<Key extends string | number>(
    keys: readonly Key[],
    job: number | undefined,
    trees: SkillTrees,
    canonicalJobs: Readonly<Partial<Record<number, number>>>,
): Key | undefined {
    for (const link of getJobChain(job, trees)) {
        const isSameIn = (table: Readonly<Partial<Record<number, unknown>>>, key: Key) =>
            table[link] !== undefined && table[link] === table[Number(key)];
        const found =
            keys.find((key) => String(key) === String(link)) ??
            keys.find((key) => isSameIn(trees, key) || isSameIn(canonicalJobs, key));
        if (found !== undefined) return found;
    }
    return undefined;
}

/** The skills that a character of this job must have learned before a skill. */
export function getNeedSkillList(
    info: SkillInfoRecord | undefined,
    job: number | undefined,
    trees: SkillTrees,
): readonly SkillRequirement[] {
    const byJob = info?.NeedSkillList;
    const key = byJob && resolveJobKey(Object.keys(byJob), job, trees, SkillTreeCanonicalJob);
    return byJob && key !== undefined ? byJob[Number(key)] : (info?._NeedSkillList ?? []);
}
