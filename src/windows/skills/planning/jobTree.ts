import type { SkillRequirement } from '../../../db/tables/skills/SkillInfo';
import { getJobChain, getNeedSkillList, type SkillInfos, type SkillTrees } from './jobChain';

/** For each tab, its skills with the numbers of their cells. Tabs and skills are in ascending order. */
export type JobTree = ReadonlyMap<number, ReadonlyMap<number, number>>;
/** The requirements of each skill in a job's tree. */
export type TreeIndex = ReadonlyMap<number, readonly SkillRequirement[]>;

const sortByKey = <Value>(map: ReadonlyMap<number, Value>) => new Map([...map].sort(([a], [b]) => a - b));

/**
 * Joins the trees of a job and of the jobs before it. If two of them place a skill in the same tab, the earlier job's
 * cell counts.
 */
export function buildJobTree(job: number, trees: SkillTrees): JobTree {
    const tabs = new Map<number, Map<number, number>>();
    for (const link of getJobChain(job, trees)) {
        const record = trees[link];
        if (!record) {
            console.error(`Unimplemented JobId ${link} in SkillTree!`);
            continue;
        }
        const cells = tabs.get(record.list) ?? new Map<number, number>();
        for (const skillId of Object.keys(record).map(Number).filter(Number.isInteger)) {
            cells.set(skillId, record[skillId]);
        }
        tabs.set(record.list, sortByKey(cells));
    }
    return sortByKey(tabs);
}

export function buildTreeIndex(tree: JobTree, job: number, infos: SkillInfos, trees: SkillTrees): TreeIndex {
    const index = new Map<number, readonly SkillRequirement[]>();
    for (const skillId of [...tree.values()].flatMap((cells) => [...cells.keys()])) {
        const info = infos[skillId];
        if (info?.MaxLv) index.set(skillId, getNeedSkillList(info, job, trees));
        else console.error('Something wrong with this skill: %d', skillId);
    }
    return index;
}

/**
 * All skills that are needed for a skill, each with the highest level that is required. 0 means that any level will do.
 */
export function collectPrerequisites(skillId: number, index: TreeIndex): Map<number, number> {
    const levels = new Map<number, number>();
    const visit = (needing: number) => {
        for (const [needed, level = 0] of index.get(needing) ?? []) {
            if (needed === skillId) continue;
            const known = levels.get(needed);
            levels.set(needed, Math.max(known ?? 0, level));
            if (known === undefined) visit(needed);
        }
    };
    visit(skillId);
    return levels;
}
