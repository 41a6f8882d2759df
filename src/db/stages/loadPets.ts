import { PACKETVER } from '../../core/state/PACKETVER';
import type { LuaTableSource } from '../LuaTableSource';
import { LUA_PATH } from '../lookups/archiveNames';
import type { LoadStage } from './LoadStage';
import { listAliases } from './listAliases';

const FIRST_DATE = 20_141_008;

/** Loads the pets, then what becomes of them; the stage doesn't wait for the first, so the second may come late. */
export function loadPets(lua: LuaTableSource, stage: LoadStage): void {
    if (PACKETVER.value < FIRST_DATE) return;
    const done = stage.beginUncounted();
    lua.loadPetInfo(`${LUA_PATH}datainfo/petinfo.lub`, null, () => {
        const evolutionDone = stage.begin();
        done();
        const files = listAliases('System/PetEvolutionCln.lub');
        lua.tryLoadLuaAliases(lua.loadPetEvolutionFile, files, null, evolutionDone);
    });
}
