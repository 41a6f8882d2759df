/*
 * Fills the skill tables from a chain of Lua files, each awaited before the next one is requested.
 * The ids go into the shared `SKID` object and the descriptions into `LoadedTables`, while the
 * other files are left to methods of `lua`. The effects come last, as a separate load of the same
 * stage.
 */
import { hasFeature } from '../../core/state/features';
import { loadBsonFile } from '../loaders/loadBsonFile';
import { LUA_PATH } from '../lookups/archiveNames';
import type { LuaTableSource } from '../lua/luaTableLoaders';
import { LoadedTables } from '../state/LoadedTables';
import { SKID } from '../tables/skills/SKID';
import type { LoadStage } from './LoadStage';
import { onDemandModules } from './onDemandModules';

const SKILLS = `${LUA_PATH}skillinfoz/`;
const EFFECTS = 'data/contentdata/effectdata/ez2streffect.bson';

function addSkillIds(loaded: object): void {
    for (const [name, id] of Object.entries(loaded)) {
        // Entries that aren't positive numbers are skipped: `{ A: 5, B: 0, C: 'x' }` adds only
        // `A`.
        if (typeof id === 'number' && id > 0) SKID[name as keyof typeof SKID] = id;
    }
}

async function loadEffects(): Promise<void> {
    await loadBsonFile(EFFECTS, LoadedTables.StrEffectData);
    if (onDemandModules.mergeStrEffects) onDemandModules.mergeStrEffects();
    else console.warn('[DBManager] There are no effect tables to add effects to');
}

/** Loads the skills one file after another: ids, descriptions, details, trees, effects. */
export async function loadSkills(lua: LuaTableSource, stage: LoadStage): Promise<void> {
    const ids = `${SKILLS}skillid.lub`;
    // If no table comes back, `SKID` keeps the ids it already has.
    addSkillIds((await lua.extractLuaTable(ids, 'SKID')) ?? {});
    const descriptions = await lua.loadLuaKeyValueTable([ids, `${SKILLS}skilldescript.lub`], 'SKILL_DESCRIPT');
    if (descriptions) LoadedTables.SkillDescriptionTable = descriptions;
    await lua.loadSkillInfoList(`${SKILLS}skillinfolist.lub`);
    await lua.loadJobInheritList(`${SKILLS}skilltreeview.lub`);
    // The stage receives this load while `loadSkills` is still running, so it can't complete
    // between the two.
    if (hasFeature('skillEffectFiles')) void stage.run(loadEffects);
}
