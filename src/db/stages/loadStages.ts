import type { LuaTableSource } from '../LuaTableSource';
import type { LoadStage } from './LoadStage';

/** The stages that were begun last, and what the second one loads Lua tables with. */
export const loadStages: { first?: LoadStage; second?: LoadStage; lua?: LuaTableSource } = {};
