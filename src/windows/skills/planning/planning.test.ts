/*
 * Checks the planning of skills and the job filter for descriptions against a small invented set
 * of skills and jobs. The planning tests feed clicks through `addSkillToPlan` and compare the
 * level-ups that `planToLevelUpSequence` lists, or hand it finished plans that it must refuse. The
 * other tests follow chains of jobs, pick requirements by job and join trees, including loops and
 * unknown ids.
 */
import { expect, test, vi } from 'vitest';
import type { SkillInfoRecord, SkillRequirement } from '../../../db/tables/skills/SkillInfo';
import { filterDescriptionByJob } from '../SkillDescription/filterDescriptionByJob';
import { getJobChain, getNeedSkillList, resolveJobKey, type SkillTrees } from './jobChain';
import { buildJobTree, buildTreeIndex, collectPrerequisites } from './jobTree';
import { addSkillToPlan, type Planning, planToLevelUpSequence } from './skillPlan';

const [A, B, QUEST, AFTER_QUEST, NEAR_QUEST, TOP, HEN, EGG, UNKNOWN] = [1, 2, 3, 4, 5, 6, 7, 8, 9];
const [FIRST, SECOND, SECOND_FORM, THIRD, LOOPING] = [9001, 9002, 9003, 9004, 9005];

const skill = (MaxLv: number, ..._NeedSkillList: SkillRequirement[]): SkillInfoRecord => {
    return { Name: '', SkillName: '', MaxLv, SpAmount: [], bSeperateLv: false, AttackRange: [], _NeedSkillList };
};
/**
 * UNKNOWN has no entry here although THIRD's tree lists it, and HEN and EGG need each other.
 */
const infos = {
    [A]: skill(3, [B, 2]),
    [B]: skill(5),
    [QUEST]: { ...skill(1), Type: 'Quest' as const },
    [AFTER_QUEST]: skill(1, [QUEST, 1]),
    [NEAR_QUEST]: skill(1, [QUEST], [B]),
    [TOP]: skill(1, [B, 1], [A, 1]),
    [HEN]: skill(1, [EGG, 1]),
    [EGG]: skill(1, [HEN, 1]),
};
/**
 * SECOND and SECOND_FORM must share this one object, because `resolveJobKey` recognises another
 * form of a job by the identity of its tree.
 */
const second = { list: 1, beforeJob: FIRST, [A]: 5, [B]: 6 };
const trees: SkillTrees = {
    [FIRST]: { list: 1, beforeJob: null, [B]: 0 },
    [SECOND]: second,
    [SECOND_FORM]: second,
    [THIRD]: { list: 2, beforeJob: SECOND, [TOP]: 1, [UNKNOWN]: 2 },
    [LOOPING]: { list: 1, beforeJob: LOOPING, [HEN]: 0, [EGG]: 1 },
};
const start: Planning = { plan: new Map(), owned: {}, infos, trees, job: THIRD, points: 10 };

// In the case of two demands, TOP asks for B at 1, but A, which it also needs, asks for B at 2, so
// B is raised twice. With 2 points, A is refused because it costs 3 together with B, and the later
// click on B still counts.
test.each([
    { name: 'prerequisites go first', clicks: [A, A, A], sent: [B, B, A, A, A] },
    { name: 'owned levels cost nothing', clicks: [A], owned: new Map([[B, { level: 1 }]]), sent: [B, A] },
    { name: 'the highest level is the end', clicks: [A, A, A, A], sent: [B, B, A, A, A] },
    { name: 'the higher of two demands holds', clicks: [TOP], sent: [B, B, A, TOP] },
    { name: 'too few points refuse the click', clicks: [A, B], points: 2, sent: [B] },
    { name: 'a quest skill cannot be planned', clicks: [QUEST, AFTER_QUEST], sent: [] },
    { name: 'a learned quest skill opens the way', clicks: [AFTER_QUEST], owned: { [QUEST]: { level: 1 } }, sent: [4] },
    { name: 'prerequisites without a level', clicks: [NEAR_QUEST], sent: [B, NEAR_QUEST] },
    { name: 'a circle and an unknown skill', clicks: [HEN, UNKNOWN], sent: [] },
])('planning: $name', ({ clicks, sent, ...rest }) => {
    let planning: Planning = { ...start, ...rest };
    // A refused click returns undefined, and spreading that changes nothing, so the plan goes on
    // as it was.
    for (const skillId of clicks) planning = { ...planning, ...addSkillToPlan({ ...planning, skillId }) };
    expect(planToLevelUpSequence(planning)).toEqual(sent);
    // All cases start from the same map, so `addSkillToPlan` must work on a copy.
    expect(start.plan.size).toBe(0);
});

// The circle meets every level requirement and is refused only when the skills are put in order;
// the other plans already fail the validation.
test.each([
    { name: 'too dear', levels: { [B]: 5 }, points: 4 },
    { name: 'below what is owned by now', levels: { [B]: 1 }, owned: { [B]: { level: 2 } } },
    { name: 'above the highest level', levels: { [B]: 6 } },
    { name: 'without its prerequisite', levels: { [A]: 1, [B]: 1 } },
    { name: 'a circle', levels: { [HEN]: 1, [EGG]: 1 } },
])('a plan that is $name is not sent', ({ levels, ...rest }) => {
    const plan = new Map(Object.entries(levels).map(([id, level]) => [Number(id), level]));
    expect(planToLevelUpSequence({ ...start, ...rest, plan })).toBeUndefined();
});

test('of the entries for several jobs, that for the latest job counts, also under the id of another form of it', () => {
    expect(getJobChain(LOOPING, trees)).toEqual([LOOPING]);
    // The chain runs THIRD, SECOND, FIRST. SECOND_FORM matches at the second link, so it wins over
    // FIRST although FIRST stands earlier in the keys.
    expect(resolveJobKey([FIRST, SECOND_FORM], THIRD, trees, {})).toBe(SECOND_FORM);
    expect(resolveJobKey(['77', `${FIRST}`], THIRD, trees, { 77: 1, [THIRD]: 1 })).toBe('77');
    // Neither id has a tree, and two missing entries must not count as the same job.
    expect(resolveJobKey([77], 78, trees, {})).toBeUndefined();
    const info: SkillInfoRecord = { ...skill(1, [A, 1]), NeedSkillList: { [SECOND]: [[B, 4]] } };
    expect([THIRD, FIRST].map((job) => getNeedSkillList(info, job, trees))).toEqual([[[B, 4]], [[A, 1]]]);
});

test('a job tree includes the jobs before it, and copes with unknown jobs, unknown skills and loops', () => {
    const error = vi.spyOn(console, 'error').mockReturnValue();
    const tree = buildJobTree(THIRD, trees);
    // SECOND puts B into cell 6 and FIRST into cell 0 of the same tab; the earlier job's cell
    // stays.
    expect(Object.fromEntries(tree.get(1)!)).toEqual({ [A]: 5, [B]: 0 });
    const needs = collectPrerequisites(TOP, buildTreeIndex(tree, THIRD, infos, trees));
    expect(Object.fromEntries(needs)).toEqual({ [A]: 1, [B]: 2 });
    const circle = buildTreeIndex(buildJobTree(LOOPING, trees), LOOPING, infos, trees);
    // HEN is reached again through EGG but is not listed as its own prerequisite.
    expect([...collectPrerequisites(HEN, circle)]).toEqual([[EGG, 1]]);
    expect(buildJobTree(77, trees).size).toBe(0);
    expect(error.mock.calls).toEqual([
        ['Something wrong with this skill: %d', UNKNOWN],
        ['Unimplemented JobId 77 in SkillTree!'],
    ]);
    error.mockRestore();
});

// The line that begins with 1500 is kept whole for each job, even without one, while a matching
// job line loses its number.
test.each([
    [4008, '^ff0000lord\n1500^000000zeny'],
    [7, '^00ff00knight\n1500^000000zeny'],
    [undefined, '1500^000000zeny'],
])('a description keeps the lines for job %s', (job, kept) => {
    expect(filterDescriptionByJob('7^00ff00knight\n4008^ff0000lord\n1500^000000zeny', job)).toBe(kept);
});
