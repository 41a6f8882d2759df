import { getNeedSkillList, type SkillInfos, type SkillTrees } from './jobChain';

/** The planned level of each skill, in the order in which the skills were planned. */
export type SkillPlan = ReadonlyMap<number, number>;

type Leveled = { readonly level: number };
export type OwnedSkills = ReadonlyMap<number, Leveled> | Readonly<Partial<Record<number, Leveled>>>;

/** A plan, together with everything that is needed to check it. */
export interface Planning {
    readonly plan: SkillPlan;
    readonly owned: OwnedSkills;
    readonly infos: SkillInfos;
    readonly trees: SkillTrees;
    readonly job: number;
    readonly points: number;
}

function getOwnedLevel(owned: OwnedSkills, skillId: number): number {
    return ('get' in owned ? owned.get(skillId) : owned[skillId])?.level ?? 0;
}

export function planCost(plan: SkillPlan, owned: OwnedSkills): number {
    return [...plan].reduce((cost, [skillId, level]) => cost + Math.max(level - getOwnedLevel(owned, skillId), 0), 0);
}

const getReachedLevel = (plan: SkillPlan, owned: OwnedSkills, skillId: number): number =>
    Math.max(plan.get(skillId) ?? 0, getOwnedLevel(owned, skillId));

/**
 * Adds one more level of a skill to a plan, and everything that this level needs. Undefined when that is not possible.
 */
export function addSkillToPlan(
    planning: Planning & { readonly skillId: number },
): { plan: SkillPlan; cost: number } | undefined {
    const { owned, infos, trees, job, points } = planning;
    const plan = new Map(planning.plan);

    function add(skillId: number, needed: number | undefined, path: readonly number[]): boolean {
        const info = infos[skillId];
        if (!info || path.includes(skillId)) return false;
        if (info.Type === 'Quest' && getOwnedLevel(owned, skillId) === 0) return needed === undefined;
        const reached = getReachedLevel(plan, owned, skillId);
        const level = needed === undefined ? Math.min(reached + 1, info.MaxLv) : Math.max(reached, needed);
        if (level > info.MaxLv) return false;
        plan.set(skillId, level);
        return getNeedSkillList(info, job, trees).every(([id, least]) => add(id, least, [...path, skillId]));
    }

    if (!add(planning.skillId, undefined, [])) return undefined;
    const cost = planCost(plan, owned);
    return cost > points ? undefined : { plan, cost };
}

function validateSkillPlan({ plan, owned, infos, trees, job, points }: Planning): boolean {
    if (planCost(plan, owned) > points) return false;
    return [...plan].every(([skillId, level]) => {
        const info = infos[skillId];
        if (!info || level < getOwnedLevel(owned, skillId) || level > info.MaxLv) return false;
        return getNeedSkillList(info, job, trees).every(([id, least = 0]) => getReachedLevel(plan, owned, id) >= least);
    });
}

/**
 * Lists a skill's id for each of its level-ups, with the needed skills first. Undefined for a plan that cannot be sent.
 */
export function planToLevelUpSequence(planning: Planning): number[] | undefined {
    if (!validateSkillPlan(planning)) return undefined;
    const { plan, owned, infos, trees, job } = planning;
    const sequence: number[] = [];
    const done = new Set<number>();

    function visit(skillId: number, path: readonly number[]): boolean {
        const level = plan.get(skillId);
        if (level === undefined || done.has(skillId)) return true;
        if (path.includes(skillId)) return false;
        if (!getNeedSkillList(infos[skillId], job, trees).every(([id]) => visit(id, [...path, skillId]))) return false;
        done.add(skillId);
        sequence.push(...Array<number>(level - getOwnedLevel(owned, skillId)).fill(skillId));
        return true;
    }

    return [...plan.keys()].every((skillId) => visit(skillId, [])) ? sequence : undefined;
}
