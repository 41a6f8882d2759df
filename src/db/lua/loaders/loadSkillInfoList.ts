/*
 * Fills SkillInfo with the names, levels, costs, ranges and requirements of skills. It doesn't use
 * loadLuaTable, because setJobIds and setSkillIds must prepare the machine before the file runs.
 * PASS then creates each skill and adds its requirements, the general ones first and then those
 * for single jobs.
 */
import { findEntry } from '../../findEntry';
import { SkillInfo, type SkillInfoRecord, type SkillRequirement } from '../../tables/skills/SkillInfo';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from '../luaLoads';
import { serverText, userText } from '../machine/luaText';
import { setJobIds, setSkillIds } from '../skillConstants';

const FILE = 'skillinfolist.lub';

/**
 * A requirement without a skill or a level is skipped, because the condition is then false and the
 * return isn't reached. Only a falsy result from a function ends the pass.
 */
const PASS = `
for skill, data in pairs(SKILL_INFO_LIST or {}) do
    if not AddSkillInfo(skill, data[1] or '', data.SkillName or '', data.MaxLv or 1, data.SpAmount or {},
        data.bSeperateLv or false, data.AttackRange or {}, data.SkillScale or {}) then return end
    for _, need in in_order(data._NeedSkillList or {}) do
        if need[1] and need[2] and not AddSkillRequirement(skill, need[1], need[2]) then return end
    end
    for job, needs in pairs(data.NeedSkillList or {}) do
        for _, need in in_order(needs) do
            if need[1] and need[2] and not AddJobSkillRequirement(skill, job, need[1], need[2]) then return end
        end
    end
end`;

/** The values in the order of the levels. A Lua table has its keys in any order, but a JavaScript object sorts them. */
const toLevels = (list: unknown): number[] =>
    list && typeof list === 'object' && !(list instanceof Uint8Array) ? Object.values(list) : [];

function findSkill(id: number): SkillInfoRecord {
    const skill = findEntry(SkillInfo, id);
    if (!skill) throw new Error(`skill ${id} was not added`);
    return skill;
}

const globals = {
    AddSkillInfo(id: number, resource: unknown, name: unknown, maxLevel: number, ...rest: unknown[]): number {
        const [spAmounts, isByLevel, ranges, scale] = rest;
        // Replaces the whole record, so the lists start empty and the requirements must follow
        // this call.
        SkillInfo[id] = {
            Name: userText(resource),
            SkillName: serverText(name),
            MaxLv: maxLevel,
            SpAmount: toLevels(spAmounts),
            bSeperateLv: Boolean(isByLevel),
            AttackRange: toLevels(ranges),
            SkillScale: scale,
            NeedSkillList: {},
            _NeedSkillList: [],
        };
        return 1;
    },
    AddSkillRequirement(id: number, ...need: SkillRequirement): number {
        findSkill(id)._NeedSkillList!.push(need);
        return 1;
    },
    AddJobSkillRequirement(id: number, job: number, ...need: SkillRequirement): number {
        const needs = findSkill(id).NeedSkillList!;
        // Requirements are grouped by job: two calls for job 7 give needs[7] two pairs of skill
        // and level.
        needs[job] ??= [];
        needs[job].push(need);
        return 1;
    },
};

/** Loads the data of skills that the client shows. */
export async function loadSkillInfoList(path: string): Promise<void> {
    // The request starts before the turn, so the file can arrive while earlier loads run.
    const source = fetchLuaSource(path, FILE);
    await takeTurn(async (machine) => {
        const code = await source.code;
        try {
            // A missing file changes neither the machine nor SkillInfo.
            if (code) {
                await setJobIds(machine, true);
                await setSkillIds(machine);
                setGlobals(machine, globals);
                await runSources(machine, [{ name: FILE, code, after: PASS }]);
            }
        } catch (error) {
            // The error ends here, so callers aren't told about it. Skills added before it stay.
            console.error('[loadSkillInfoList] Error: ', error);
        }
    });
}
