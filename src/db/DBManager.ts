import { init } from './stages/loadFirstStage';
import { lazyInit, releaseDatabaseLua } from './stages/loadSecondStage';
import { DBState } from './state/DBState';
import { LuaMachines } from './state/LuaMachines';

/** The game database. This object loads its tables; the functions in `lookups` read them. */
export const DBManager = Object.assign(DBState, {
    init,
    lazyInit,
    releaseDatabaseLua,
    getHOAI_VM: () => LuaMachines.HOAI_VM,
    getMERAI_VM: () => LuaMachines.MERAI_VM,
    getDefaultHOAI_VM: () => LuaMachines.DefaultHOAI_VM,
    getDefaultMERAI_VM: () => LuaMachines.DefaultMERAI_VM,
});
