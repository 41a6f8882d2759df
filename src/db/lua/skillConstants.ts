import type { LuaMachine } from '../state/LuaMachines';
import { JOBID } from '../tables/jobs/JOBID';
import { SKID } from '../tables/skills/SKID';

/** The job ids by name. The files use names with and without a prefix. */
function jobIds(): Record<string, number> {
    const ids: Record<string, number> = { ...JOBID };
    for (const [name, id] of Object.entries(JOBID)) ids[`JT_${name}`] = id;
    return ids;
}

/**
 * Makes Lua code that gives unknown names in a table a value. The files mention jobs and skills that the client doesn't
 * know.
 */
export const wrapTable = (name: string, missing: number): string => `
__wo_${name} = ${name}
${name} = setmetatable({}, { __index = function(_, name)
    local value
    if type(__wo_${name}) == 'table' then value = __wo_${name}[name] end
    if value == nil then return ${missing} end
    return value
end })`;

/**
 * Gives the job ids to a machine. With `isLenient`, unknown jobs get the id 0. A list by job needs an error instead, or
 * it would be filled with entries for job 0.
 */
export async function setJobIds(machine: LuaMachine, isLenient: boolean): Promise<void> {
    machine.global.set('JOBID', jobIds());
    if (isLenient) await machine.doString(wrapTable('JOBID', 0));
}

export async function setSkillIds(machine: LuaMachine): Promise<void> {
    machine.global.set('SKID', SKID);
    await machine.doString(wrapTable('SKID', 0));
}
