import { errorText } from '../core/errorText';
import { loadCode } from '../core/loadCode';
import type { LuaMachine } from '../db/state/LuaMachines';
import type { CompanionDriver } from './AIDriver';
import { listScriptedFighters, type ScriptedFighter } from './scriptedFighters';

const isFileMissing = (error: unknown) =>
    error instanceof Error && 'code' in error && error.code === 'LUA_FILE_NOT_FOUND';

async function runFiles(machine: LuaMachine | null, folder: string, { mainFile }: ScriptedFighter): Promise<void> {
    if (!machine) throw new Error('The database has no interpreter for the companions');
    // The module loader isn't among the app's first files. Like the interpreters, it is loaded when it is needed.
    const { LuaModuleLoader } = await loadCode(() => import('../db/lua/modules/LuaModuleLoader'));
    const files = ['Util.lua', 'Const.lua', mainFile].map((name) => `${folder}/${name}`);
    await LuaModuleLoader.loadAndExecuteFiles(machine, files);
}

/** Loads the default scripts into the interpreters, whose search paths the database has set. */
async function loadDefaultSets(driver: CompanionDriver): Promise<void> {
    for (const { machines, defaultSet, customSet } of listScriptedFighters()) {
        const [shipped = null, own = null] = machines();
        driver[defaultSet] = shipped;
        driver[customSet] = own;
    }
    driver.addCTX();
    for (const scripted of listScriptedFighters()) {
        console.log(`Loading Default ${scripted.tag}AI...`);
        await runFiles(driver[scripted.defaultSet], 'AI', scripted);
    }
}

async function loadCustomSet(driver: CompanionDriver, scripted: ScriptedFighter): Promise<void> {
    const { tag, customSet, defaultSet } = scripted;
    console.log(`Loading Custom ${tag}AI...`);
    try {
        await runFiles(driver[customSet], 'AI/USER_AI', scripted);
    } catch (error) {
        const line = (what: string) => `[AIDriver] Custom ${tag} USER_AI ${what}, falling back to default ${tag} AI:`;
        if (isFileMissing(error)) console.warn(line('files not available'), errorText(error));
        else console.error(line('failed to initialize'), errorText(error));
        driver[customSet] = driver[defaultSet];
    }
}

/** Loads the interpreters and their scripts into the driver. Returns whether there are any to run. */
export async function loadScripts(driver: CompanionDriver): Promise<boolean> {
    try {
        await loadDefaultSets(driver);
    } catch (error) {
        const text = errorText(error);
        if (isFileMissing(error)) console.warn('[AIDriver] AI files not available, skipping AI initialization:', text);
        else console.error('[AIDriver] Failed to initialize AI:', text);
        return false;
    }
    for (const scripted of listScriptedFighters()) await loadCustomSet(driver, scripted);
    return true;
}
