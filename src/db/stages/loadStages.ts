import type { LuaTableSource } from '../lua/luaTableLoaders';
import type { LoadStage } from './LoadStage';

/** The stages that were started last, and the loader of Lua tables for the second one. */
export const loadStages: { first?: LoadStage; second?: LoadStage; lua?: LuaTableSource } = {};
