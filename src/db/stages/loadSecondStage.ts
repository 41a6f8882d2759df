import { MemoryManager } from '../../core/files/MemoryManager';
import { loadCode } from '../../core/loadCode';
import { ConfigStore } from '../../core/state/ConfigStore';
import { hasFeature } from '../../core/state/features';
import { loadBsonFile } from '../loaders/loadBsonFile';
import { loadCsvTable } from '../loaders/loadCsvTable';
import { loadItemMoveInfo } from '../loaders/loadItemMoveInfo';
import { loadTxtTable } from '../loaders/loadTxtTable';
import { loadXmlFile } from '../loaders/loadXmlFile';
import { onNameReply } from '../lookups/characterNames';
import { hookNameReplies } from '../lookups/nameRequests';
import type { PetTalkTable } from '../state/contentRecords';
import { DBState } from '../state/DBState';
import { LoadedTables } from '../state/LoadedTables';
import { LuaMachines } from '../state/LuaMachines';
import { LoadStage } from './LoadStage';
import { loadStages } from './loadStages';
import { type LuaLoad, luaTables, worldLoads } from './luaTables';
import { onDemandModules } from './onDemandModules';
import { buyingStoreItems, commonTables, type TextTable, tablesWithoutLua } from './textTables';

const DATA_FILES = /\.(lub|lua|txt|csv|bson)$/i;

/** Closes the machine that ran the data files, unless it is still needed. */
export function releaseDatabaseLua(): boolean {
    const { DatabaseLua } = LuaMachines;
    if (!DatabaseLua || !DBState.isLoaded || !loadStages.second?.isIdle) return false;
    LuaMachines.DatabaseLua = undefined;
    DatabaseLua.close();
    loadStages.lua?.endLuaLoads();
    loadStages.lua?.clearModuleCache();
    return true;
}

function onComplete(): void {
    DBState.isLoaded = true;
    MemoryManager.forceClean(undefined, DATA_FILES);
    if (!ConfigStore.get('releaseDatabaseLuaAfterLoad', false)) return;
    const machine = LuaMachines.DatabaseLua;
    queueMicrotask(() => {
        if (LuaMachines.DatabaseLua === machine) releaseDatabaseLua();
    });
}

function loadTextTables(stage: LoadStage, tables: readonly TextTable[]): void {
    for (const { path, separator = '#', fieldCount, onRecord, isServerText } of tables) {
        void stage.run(() => loadTxtTable(path, separator, fieldCount, onRecord, isServerText));
    }
}

function loadLuaTables(stage: LoadStage, loads: readonly LuaLoad[]): void {
    const { lua } = loadStages;
    if (!lua) return;
    for (const { feature, load } of loads) {
        if (!feature || hasFeature(feature)) void stage.run(() => load(lua, stage));
    }
}

async function loadCompanionScripts(): Promise<void> {
    const driver = await onDemandModules.loadAIDriver?.();
    if (driver) await driver.initAI();
    else console.warn('[DBManager] There is no driver for the companions');
}

function startLoads(stage: LoadStage): void {
    const { EmotionMessageTable, ReputeGroupTable, ReputeInfoTable } = LoadedTables;
    if (hasFeature('emotionMessages')) {
        void stage.run(() => loadCsvTable('data/simplemsg/msg_emotion.csv', EmotionMessageTable, 0, 2));
    }
    if (ConfigStore.get('loadLua')) loadLuaTables(stage, luaTables);
    else loadTextTables(stage, tablesWithoutLua);
    if (hasFeature('itemMoveRules')) void stage.run(loadItemMoveInfo);
    loadLuaTables(stage, worldLoads);
    loadTextTables(stage, commonTables);
    const setPetTalk = (tree: object) => {
        LoadedTables.PetTalkTable = (tree as { monster_talk_table?: PetTalkTable }).monster_talk_table ?? {};
    };
    void stage.run(() => loadXmlFile('data/pettalktable.xml', setPetTalk));
    if (hasFeature('buyingStores')) loadTextTables(stage, [buyingStoreItems]);
    if (hasFeature('reputation')) {
        // The game can start without the reputations, so the stage doesn't wait for them.
        void loadBsonFile('data/contentdata/repute/reputegroupdata.bson', ReputeGroupTable);
        void loadBsonFile('data/contentdata/repute/reputeinfodata.bson', ReputeInfoTable);
    }
    hookNameReplies(onNameReply);
    void stage.run(loadCompanionScripts);
}

/** Begins the second load stage, with all tables for playing on a map. `isLoaded` tells when they are ready. */
export async function lazyInit(): Promise<void> {
    console.log('Loading DB files...');
    loadStages.second?.cancel();
    // Lost files are requested at once, however long the pause after their last failure would be.
    for (const path of DBState.lostFiles) if (!MemoryManager.get(path)) MemoryManager.remove(undefined, path);
    DBState.lostFiles.clear();
    const { luaTableLoaders } = await loadCode(() => import('../lua/luaTableLoaders'));
    // The interpreter is a file of its own, so it can be lost or replaced as well.
    await loadCode(luaTableLoaders.createLuaVMs);
    loadStages.lua = luaTableLoaders;
    loadStages.second?.cancel();

    // The loaders only add to these lists, so what an earlier load has left is removed first.
    LoadedTables.BuyingStoreItemList = [];
    LoadedTables.CashShopBannerList = [];
    const stage = new LoadStage(DBState, {
        onProgress: (done, total) => DBState.onProgress?.(done, total),
        onComplete,
    });
    loadStages.second = stage;
    startLoads(stage);
}
