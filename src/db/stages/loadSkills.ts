import { hasFeature } from '../../core/state/features';
import type { LoadDone, LuaTableSource } from '../LuaTableSource';
import { loadBsonFile } from '../loaders/loadBsonFile';
import { LUA_PATH } from '../lookups/archiveNames';
import { LoadedTables } from '../state/LoadedTables';
import { SKID } from '../tables/skills/SKID';
import type { LoadStage } from './LoadStage';
import { onDemandModules } from './onDemandModules';

const SKILLS = `${LUA_PATH}skillinfoz/`;
const EFFECTS = 'data/contentdata/effectdata/ez2streffect.bson';

function addSkillIds(loaded: object | null): void {
    for (const [name, id] of Object.entries(loaded ?? {})) {
        if (typeof id === 'number' && id > 0) SKID[name as keyof typeof SKID] = id;
    }
}

function mergeEffects(done: () => void): void {
    try {
        if (onDemandModules.mergeStrEffects) onDemandModules.mergeStrEffects();
        else console.warn('[DBManager] There are no effect tables to add effects to');
    } catch (error) {
        console.error('[DBManager] The effects cannot be added:', error);
    }
    done();
}

function loadEffects(stage: LoadStage): void {
    if (!hasFeature('skillEffectFiles')) return;
    const done = stage.begin();
    loadBsonFile(EFFECTS, LoadedTables.StrEffectData, () => mergeEffects(done));
}

/** Loads the skills one file after another: ids, descriptions, details, trees, effects. */
export function loadSkills(lua: LuaTableSource, done: LoadDone, stage: LoadStage): void {
    const ids = `${SKILLS}skillid.lub`;
    const loadTrees = () =>
        lua.loadJobInheritList(`${SKILLS}skilltreeview.lub`, null, () => {
            loadEffects(stage);
            done();
        });
    const loadDetails = () => lua.loadSkillInfoList(`${SKILLS}skillinfolist.lub`, null, loadTrees);
    const setDescriptions = (descriptions: Record<string, string>) => {
        LoadedTables.SkillDescriptionTable = descriptions;
    };
    lua.extractLuaTable(ids, 'SKID', addSkillIds, () =>
        lua.loadLuaKeyValueTable([ids, `${SKILLS}skilldescript.lub`], 'SKILL_DESCRIPT', setDescriptions, loadDetails),
    );
}
