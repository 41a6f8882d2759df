import { hasFeature } from '../../core/state/features';
import { LUA_PATH } from '../lookups/archiveNames';
import type { LuaTableSource } from '../lua/luaTableLoaders';
import type { LoadStage } from './LoadStage';
import { listAliases } from './listAliases';

/** Loads the pets, then their evolutions. The stage doesn't wait for the pets, so the evolutions may come late. */
export function loadPets(lua: LuaTableSource, stage: LoadStage): void {
    if (!hasFeature('petEvolution')) return;
    void stage.runUncounted(async () => {
        await lua.loadPetInfo(`${LUA_PATH}datainfo/petinfo.lub`);
        const files = listAliases('System/PetEvolutionCln.lub');
        void stage.run(() => lua.tryLoadLuaAliases(lua.loadPetEvolutionFile, files));
    });
}
