/*
 * Describes the Lua loads of the second stage as data: `luaTables` for clients that use Lua files
 * and `worldLoads` for all. The second stage walks through these lists, skips entries whose
 * feature is off and hands the rest to its `LoadStage`. An entry either leaves the storing to a
 * method of `lua` or merges the returned table into a shared one. Files that depend on each
 * other's order belong in one entry, joined by `await`.
 */
import { TextEncoding } from '../../core/bytes/TextEncoding';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { Feature } from '../../core/state/features';
import { serverCharset } from '../../core/text/serverCharset';
import { LUA_PATH } from '../lookups/archiveNames';
import { isPlayer } from '../lookups/looks/classIds';
import type { LuaTableSource } from '../lua/luaTableLoaders';
import { LoadedTables } from '../state/LoadedTables';
import { AccNameTable } from '../tables/items/AccNameTable';
import { NameTable_VAR } from '../tables/items/NameTable_VAR';
import { RobeNameTable } from '../tables/items/RobeNameTable';
import { JobNameTable } from '../tables/jobs/JobNameTable';
import type { LoadStage } from './LoadStage';
import { listAliases } from './listAliases';
import { loadPets } from './loadPets';
import { loadSkills } from './loadSkills';

export interface LuaLoad {
    /** The feature that needs this file. Without the feature, the file isn't read. */
    readonly feature?: Feature;
    /**
     * The result is ignored, so a load has to store what it reads. Through `stage` it can add
     * further loads that depend on its own.
     */
    readonly load: (lua: LuaTableSource, stage: LoadStage) => Promise<unknown>;
}

type NaviTable = 'Navi_Map' | 'Navi_Mob' | 'Navi_Npc' | 'Navi_Link' | 'Navi_Distance' | 'Navi_NpcDistance';

/** Decodes the name of a file, which is in the archives' code page. */
const decodeFileName = (bytes: Uint8Array) => TextEncoding.decode(bytes);

/**
 * Names of player jobs are decoded with the server's charset, and all others with the default, as
 * in `decodeFileName`. The key may arrive as a string, hence the conversion to a number.
 */
const decodeJobName = (bytes: Uint8Array, job: number | string) =>
    TextEncoding.decode(bytes, isPlayer(Number(job)) ? serverCharset : undefined);

function loadItems(lua: LuaTableSource): Promise<void> {
    const customFiles = ConfigStore.get<readonly string[]>('customItemInfo', []);
    // A setting that isn't a list, or is an empty one, counts as not set.
    const hasCustomFiles = Array.isArray(customFiles) && customFiles.length > 0;
    // Custom files replace the usual names instead of adding to them. Without them, eight names
    // are listed, beginning with `System/itemInfo.lub`, `System/itemInfo.lua` and
    // `System/itemInfo_true.lub`.
    const files = hasCustomFiles ? [...customFiles] : listAliases('System/itemInfo.lub');
    return lua.tryLoadLuaAliases(lua.loadItemInfo, files, hasCustomFiles);
}

/**
 * Builds the entry for one navigation table. `tableName` is both the variable to read from the Lua
 * file and the property to set in `LoadedTables`, so the two must stay the same.
 */
const navigation = (file: string, tableName: NaviTable): LuaLoad => ({
    feature: 'navigation',
    load: async (lua) => {
        const loaded = await lua.extractLuaTable(`${LUA_PATH}navigation/${file}_krpri.lub`, tableName);
        // Only the values are kept, as a list: a table with the keys 1 and 2 becomes a list with
        // the indexes 0 and 1. The new list replaces the old one, which stays if nothing was
        // loaded.
        if (loaded) Object.assign(LoadedTables, { [tableName]: Object.values(loaded) });
    },
});

/** Tables for clients with Lua files, in the order of loading. */
export const luaTables: readonly LuaLoad[] = [
    { load: loadItems },
    {
        load: async (lua) => {
            // The file with the ids stands before the file with the names, and both go to the
            // loader as one pair.
            const files = [`${LUA_PATH}datainfo/accessoryid.lub`, `${LUA_PATH}datainfo/accname.lub`] as const;
            // `Object.assign` merges into the existing table: equal keys are overwritten and
            // others stay. If the loader returns nothing, the table is left as it was.
            Object.assign(AccNameTable, await lua.loadLuaKeyValueTable(files, 'AccNameTable', decodeFileName));
        },
    },
    {
        load: async (lua) => {
            const files = [`${LUA_PATH}datainfo/spriterobeid.lub`, `${LUA_PATH}datainfo/spriterobename.lub`] as const;
            // The robes follow the same pattern as the accessories, including the decoding of file
            // names.
            Object.assign(RobeNameTable, await lua.loadLuaKeyValueTable(files, 'RobeNameTable', decodeFileName));
        },
    },
    {
        load: async (lua, stage) => {
            const files = [`${LUA_PATH}datainfo/npcidentity.lub`, `${LUA_PATH}datainfo/jobname.lub`] as const;
            const names = await lua.loadLuaKeyValueTable(files, 'JobNameTable', decodeJobName);
            // Without job names, the pets aren't loaded either.
            if (!names) return;
            Object.assign(JobNameTable, names);
            // The pets start only after the new names are in `JobNameTable`. This call isn't
            // awaited, so the entry ends without them.
            loadPets(lua, stage);
        },
    },
    {
        load: async (lua) => {
            const names = `${LUA_PATH}datainfo/addrandomoptionnametable.lub`;
            const files = [`${LUA_PATH}datainfo/enumvar.lub`, names] as const;
            // No decoder is passed here, unlike for the tables of accessories, robes and jobs.
            Object.assign(NameTable_VAR, await lua.loadLuaKeyValueTable(files, 'NameTable_VAR'));
        },
    },
    { load: (lua) => lua.loadItemDBTable(`${LUA_PATH}ItemDBNameTbl.lub`) },
    { load: (lua) => lua.loadWeaponTable(`${LUA_PATH}datainfo/weapontable.lub`) },
    {
        feature: 'titles',
        load: (lua) => lua.loadTitleTable(`${LUA_PATH}datainfo/titletable.lub`),
    },
    { load: loadSkills },
    { load: (lua) => lua.loadStateIconInfo(`${LUA_PATH}stateicon/`) },
    navigation('navi_map', 'Navi_Map'),
    navigation('navi_mob', 'Navi_Mob'),
    navigation('navi_npc', 'Navi_Npc'),
    navigation('navi_link', 'Navi_Link'),
    navigation('navi_linkdistance', 'Navi_Distance'),
    navigation('navi_npcdistance', 'Navi_NpcDistance'),
    { feature: 'hatEffects', load: (lua) => lua.loadHatEffectInfo() },
    {
        feature: 'synthesis',
        load: (lua) => lua.loadLaphineSysFile(`${LUA_PATH}datainfo/lapineddukddakbox.lub`),
    },
    {
        feature: 'upgrade',
        load: (lua) => lua.loadLaphineUpgFile(`${LUA_PATH}datainfo/lapineupgradebox.lub`),
    },
    {
        feature: 'reform',
        load: (lua) => lua.loadItemReformFile(`${LUA_PATH}ItemReform/ItemReformSystem.lub`),
    },
    { feature: 'enchanting', load: (lua) => lua.loadEnchantListFile(`${LUA_PATH}Enchant/EnchantList`) },
    {
        feature: 'mapName',
        // The loader is passed as a function, together with the names under which the file may
        // exist.
        load: (lua) => lua.tryLoadLuaAliases(lua.loadMapTbl, listAliases('System/mapInfo.lub')),
    },
    {
        load: async (lua) => {
            // The list is awaited before the data, so the two files are never processed at the
            // same time or in reverse.
            await lua.loadSignBoardList(`${LUA_PATH}SignBoardList.lub`);
            await lua.loadSignBoardData('SystemEN/Sign_Data.lub');
        },
    },
    {
        feature: 'attendance',
        load: (lua) => lua.loadAttendanceFile('System/CheckAttendance.lub'),
    },
    {
        load: async (lua) => {
            // The aliases stand for one file, whereas `OngoingQuests.lub` is a further file that
            // is read in addition, after them.
            await lua.tryLoadLuaAliases(lua.loadQuestInfo, listAliases('System/OngoingQuestInfoList.lub'));
            await lua.loadQuestInfo('SystemEN/OngoingQuests.lub');
        },
    },
    {
        feature: 'achievements',
        load: async (lua) => {
            const loaded = await lua.extractLuaTable('System/achievement_list.lub', 'achievement_tbl');
            // New achievements are merged into the existing table, and a missing result changes
            // nothing.
            Object.assign(LoadedTables.AchievementTable, loaded);
        },
    },
    {
        feature: 'cashShopBanner',
        load: (lua) => lua.loadCashShopBanner(`${LUA_PATH}datainfo/tb_cashshop_banner.lub`),
    },
];

/** Tables for all clients. */
export const worldLoads: readonly LuaLoad[] = [
    { load: (lua) => lua.loadWorldMapInfo(`${LUA_PATH}worldviewdata/`) },
    {
        load: async (lua) => {
            // Both files are read, one after the other, with the one from `SystemEN` last.
            await lua.loadTownInfoFile('System/Towninfo.lub');
            await lua.loadTownInfoFile('SystemEN/Towninfo.lub');
        },
    },
];
