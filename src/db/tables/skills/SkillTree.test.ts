import { expect, test } from 'vitest';
import { JOBID } from '../jobs/JOBID';
import { SKID } from './SKID';
import { mergeSkillTreeDefaults, resetSkillTree, SkillTree, SkillTreeCanonicalJob } from './SkillTree';

const { NOVICE, NOVICE_B, KNIGHT } = JOBID;
const { NV_BASIC, NV_FIRSTAID, NV_TRICKDEAD } = SKID;

test('the forms of a job share its tree until the first reset', () => {
    expect(SkillTree[NOVICE_B]).toBe(SkillTree[NOVICE]);
    resetSkillTree();
    expect(SkillTree[NOVICE_B]).toEqual(SkillTree[NOVICE]);
    expect(SkillTree[NOVICE_B]).not.toBe(SkillTree[NOVICE]);
    expect(SkillTreeCanonicalJob[NOVICE_B]).toBe(NOVICE);
});

test('a reset removes loaded jobs and restores replaced ones', () => {
    const builtIn = { ...SkillTree[NOVICE] };
    SkillTree[9999] = { list: 1, beforeJob: null };
    SkillTree[NOVICE] = { list: 4, beforeJob: KNIGHT, [NV_BASIC]: 3 };
    resetSkillTree();
    expect(9999 in SkillTree).toBe(false);
    expect(SkillTree[NOVICE]).toEqual(builtIn);
});

const cases: { name: string; loaded: Record<number, number>; merged: Record<number, number> }[] = [
    {
        name: 'a skill whose cell is taken goes behind the last one',
        loaded: { [NV_BASIC]: 0, [NV_FIRSTAID]: 14 },
        merged: { [NV_BASIC]: 0, [NV_FIRSTAID]: 14, [NV_TRICKDEAD]: 15 },
    },
    {
        name: 'later skills keep their own free cells',
        loaded: { [NV_BASIC]: 0, [NV_TRICKDEAD]: 7 },
        merged: { [NV_BASIC]: 0, [NV_FIRSTAID]: 8, [NV_TRICKDEAD]: 7 },
    },
    {
        name: 'an empty tree gets every built-in skill',
        loaded: {},
        merged: { [NV_BASIC]: 0, [NV_FIRSTAID]: 7, [NV_TRICKDEAD]: 14 },
    },
    {
        name: 'a loaded skill stays where it is',
        loaded: { [NV_BASIC]: 20 },
        merged: { [NV_BASIC]: 20, [NV_FIRSTAID]: 7, [NV_TRICKDEAD]: 14 },
    },
];

test.each(cases)('adding the built-in skills: $name', ({ loaded, merged }) => {
    const table = {
        [NOVICE]: { list: 2, beforeJob: KNIGHT, ...loaded },
        [KNIGHT]: { list: 2, beforeJob: null },
        9999: { list: 1, beforeJob: null },
    };
    mergeSkillTreeDefaults(table, [NOVICE, 9999, 12345]);
    expect(table).toEqual({
        [NOVICE]: { list: 2, beforeJob: KNIGHT, ...merged },
        [KNIGHT]: { list: 2, beforeJob: null },
        9999: { list: 1, beforeJob: null },
    });
});

test('several skills that want the same cell get different ones', () => {
    const table = { 1: { list: 1, beforeJob: null, 10: 0, 11: 1 } };
    mergeSkillTreeDefaults(table, [1], { 1: { list: 1, beforeJob: null, 20: 0, 21: 1, 22: 2 } });
    expect(table[1]).toEqual({ list: 1, beforeJob: null, 10: 0, 11: 1, 20: 2, 21: 3, 22: 4 });
});
