import { LuaMachines } from '../../state/LuaMachines';
import { startLuaLoads } from '../luaLoads';
import { LuaModuleLoader } from '../modules/LuaModuleLoader';
import { prepareLuaCompiler } from './compileLuaText';
import type { LuaLimits } from './LuaAllowance';
import { LuaVM } from './LuaVM';

const ROOT = ['./?.lua', './?.lub'];
const SHIPPED = ['AI/?.lua', 'AI/?.lub'];
const OWN = ['AI/USER_AI/?.lua', 'AI/USER_AI/?.lub'];

/**
 * Limits for the companions' scripts, which players can write. The game's own scripts take a few hundred instructions
 * at a time.
 */
const COMPANION_LIMITS: LuaLimits = {
    sync: { instructions: 2_000_000, ms: 250 },
    async: { instructions: 50_000_000, ms: 10_000 },
};

function openMachines(): Promise<LuaVM[]> {
    const create = () => LuaVM.create(COMPANION_LIMITS);
    return Promise.all([LuaVM.create(), create(), create(), create(), create()]);
}

/**
 * Creates the database's Lua machines, which replace earlier ones. Two of them look for the player's own scripts first.
 */
export async function createLuaVMs(): Promise<void> {
    const { clearCache, DEFAULT_SEARCH_PATHS, setup } = LuaModuleLoader;
    clearCache();
    prepareLuaCompiler();
    const [database, ...companions] = await openMachines();
    const ownFirst = { searchPaths: [...ROOT, ...OWN, ...SHIPPED, ...DEFAULT_SEARCH_PATHS] };
    const shippedFirst = { searchPaths: [...ROOT, ...SHIPPED, ...OWN, ...DEFAULT_SEARCH_PATHS] };
    LuaMachines.DatabaseLua = setup(database);
    LuaMachines.HOAI_VM = setup(companions[0], ownFirst);
    LuaMachines.MERAI_VM = setup(companions[1], ownFirst);
    LuaMachines.DefaultHOAI_VM = setup(companions[2], shippedFirst);
    LuaMachines.DefaultMERAI_VM = setup(companions[3], shippedFirst);
    startLuaLoads(database);
}
