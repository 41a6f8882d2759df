import { DBManager } from '../db/DBManager';
import type { LuaMachine } from '../db/state/LuaMachines';
import { type Fighter, fighters } from '../windows/companions/Fighter';

/** The differences between homunculus and mercenary for the driver. */
export interface ScriptedFighter {
    /** The companion's name in the log. */
    readonly tag: string;
    /** The script that defines `AI`. */
    readonly mainFile: string;
    readonly defaultSet: 'default_HO_AI' | 'default_MER_AI';
    readonly customSet: 'HO_AI' | 'MER_AI';
    fighter(): Fighter;
    machines(): readonly [shipped: LuaMachine | undefined, own: LuaMachine | undefined];
}

export const SCRIPTED_HOMUNCULUS: ScriptedFighter = {
    tag: 'HO',
    mainFile: 'AI.lua',
    defaultSet: 'default_HO_AI',
    customSet: 'HO_AI',
    fighter: () => fighters.homunculus,
    machines: () => [DBManager.getDefaultHOAI_VM(), DBManager.getHOAI_VM()],
};

export const SCRIPTED_MERCENARY: ScriptedFighter = {
    tag: 'MER',
    mainFile: 'AI_M.lua',
    defaultSet: 'default_MER_AI',
    customSet: 'MER_AI',
    fighter: () => fighters.mercenary,
    machines: () => [DBManager.getDefaultMERAI_VM(), DBManager.getMERAI_VM()],
};

export const listScriptedFighters = (): readonly ScriptedFighter[] => [SCRIPTED_HOMUNCULUS, SCRIPTED_MERCENARY];
