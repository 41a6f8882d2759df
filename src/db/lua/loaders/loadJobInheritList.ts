/*
 * Rebuilds SkillTree from two Lua files that share one machine. The first leaves JOB_INHERIT_LIST
 * behind as a global, and PASS reads it after the second to find the job before each job. Each
 * tree also gets its tab from getSkillTab, and the defaults are merged in at the end.
 */
import { findEntry } from '../../findEntry';
import { LUA_PATH } from '../../lookups/archiveNames';
import { mergeSkillTreeDefaults, resetSkillTree, SkillTree } from '../../tables/skills/SkillTree';
import { getSkillTab } from '../getSkillTab';
import { fetchLuaSource, runSources, setGlobals, takeTurn } from '../luaLoads';
import type { LuaVM } from '../machine/LuaVM';
import { setJobIds, setSkillIds } from '../skillConstants';

const INHERIT_FILE = 'jobinheritlist.lub';
const TREE_FILE = 'skilltreeview.lub';

/** Names for the tabs that the skill tree file mentions. The client shows its own names instead. */
const TAB_NAMES = `
JobSkillTab = {}
function JobSkillTab.ChangeSkillTabName(job, first, second, third, fourth)
    table.insert(JobSkillTab,
        { job = job, TabName1st = first, TabName2nd = second, TabName3rd = third, TabName4th = fourth })
    return true
end`;

/**
 * A job's tree is added before its skills, because AddSkillToJob ignores a job without a tree. A
 * job that isn't in the inheritance list gets no job before it.
 */
const PASS = `
for job, skills in pairs(SKILL_TREEVIEW_FOR_JOB or {}) do
    if not AddSkillTreeView(job, JOB_INHERIT_LIST and JOB_INHERIT_LIST[job]) then return end
    for position, skill in pairs(skills) do
        if not AddSkillToJob(job, position, skill) then return end
    end
end`;

/**
 * The ids and JobSkillTab have to be set before the file runs, because its code refers to them.
 */
async function runTree(machine: LuaVM, code: Uint8Array): Promise<void> {
    const jobs = new Set<number>();
    await setJobIds(machine, false);
    await setSkillIds(machine);
    await machine.doString(TAB_NAMES);
    setGlobals(machine, {
        AddSkillTreeView(job: number, beforeJob: number | null): number {
            // Skills are stored in the same record under their ids. Skill 5 at position 12 gives {
            // list, beforeJob, 5: 12 }.
            SkillTree[job] = { list: getSkillTab(job), beforeJob };
            jobs.add(job);
            return 1;
        },
        AddSkillToJob(job: number, position: unknown, skill: number): number {
            const tree = findEntry(SkillTree, job);
            if (tree) tree[skill] = Number(position);
            return 1;
        },
    });
    await runSources(machine, [{ name: TREE_FILE, code, after: PASS }]);
    // Runs after the pass, when jobs holds the id of each tree that the file added.
    mergeSkillTreeDefaults(SkillTree, jobs);
}

/** Loads which jobs follow which, then the skill trees. If the first file is missing, the trees stay as they are. */
export async function loadJobInheritList(path: string): Promise<void> {
    const inheritance = fetchLuaSource(`${LUA_PATH}skillinfoz/${INHERIT_FILE}`, INHERIT_FILE);
    const tree = fetchLuaSource(path, TREE_FILE);
    await takeTurn(async (machine) => {
        // Both files are awaited before the old trees are reset, so no download falls in between.
        const [inheritanceCode, treeCode] = [await inheritance.code, await tree.code];
        // Names the current step for the error message.
        let name = 'loadSkillTreeView - jobinheritlist';
        try {
            if (inheritanceCode) {
                await setJobIds(machine, true);
                await runSources(machine, [{ name: INHERIT_FILE, code: inheritanceCode }]);
                name = 'loadSkillTreeView';
                // Reached once the inheritance file has run without an error, so a faulty one
                // leaves the old trees untouched.
                resetSkillTree();
                if (treeCode) await runTree(machine, treeCode);
            }
        } catch (error) {
            console.error(`[${name}] Error: `, error);
        }
    });
}
