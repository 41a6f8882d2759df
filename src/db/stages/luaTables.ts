import { TextEncoding } from '../../core/bytes/TextEncoding';
import { ConfigStore } from '../../core/state/ConfigStore';
import type { Feature } from '../../core/state/features';
import { serverCharset } from '../../core/text/serverCharset';
import { ensureMap } from '../ensureMap';
import type { LoadDone, LuaTableSource } from '../LuaTableSource';
import { LUA_PATH } from '../lookups/archiveNames';
import { isPlayer } from '../lookups/looks/classIds';
import { LoadedTables } from '../state/LoadedTables';
import { AccNameTable } from '../tables/items/AccNameTable';
import { NameTable_VAR } from '../tables/items/NameTable_VAR';
import { RobeNameTable } from '../tables/items/RobeNameTable';
import { JobNameTable } from '../tables/jobs/JobNameTable';
import { MapInfo } from '../tables/world/MapInfo';
import type { LoadStage } from './LoadStage';
import { listAliases } from './listAliases';
import { loadPets } from './loadPets';
import { loadSkills } from './loadSkills';

export interface LuaLoad {
    /** What the file belongs to; without that it isn't read. */
    readonly feature?: Feature;
    readonly load: (lua: LuaTableSource, done: LoadDone, stage: LoadStage) => void;
}

type NaviTable = 'Navi_Map' | 'Navi_Mob' | 'Navi_Npc' | 'Navi_Link' | 'Navi_Distance' | 'Navi_NpcDistance';

/** Names of files are in the code page of the archives. */
const decodeFileName = (bytes: Uint8Array) => TextEncoding.decode(bytes);

const decodeJobName = (bytes: Uint8Array, job: number | string) =>
    TextEncoding.decode(bytes, isPlayer(Number(job)) ? serverCharset : undefined);

function loadItems(lua: LuaTableSource, done: LoadDone): void {
    const customFiles = ConfigStore.get<readonly string[]>('customItemInfo', []);
    const hasCustomFiles = Array.isArray(customFiles) && customFiles.length > 0;
    const files = hasCustomFiles ? [...customFiles] : listAliases('System/itemInfo.lub');
    lua.tryLoadLuaAliases(lua.loadItemInfo, files, null, done, hasCustomFiles);
}

const navigation = (file: string, tableName: NaviTable): LuaLoad => ({
    feature: 'navigation',
    load: (lua, done) => {
        const replace = (loaded: object | null) => {
            if (loaded) Object.assign(LoadedTables, { [tableName]: Object.values(loaded) });
        };
        lua.extractLuaTable(`${LUA_PATH}navigation/${file}_krpri.lub`, tableName, replace, done);
    },
});

/** Maps go by the names that the game's map information gives them. */
function renameMaps(): void {
    for (const [worldFile, info] of Object.entries(MapInfo)) {
        if (info) ensureMap(worldFile).name = info.displayName;
    }
}

/** Read by clients with Lua tables, in this order. */
export const luaTables: readonly LuaLoad[] = [
    { load: loadItems },
    {
        load: (lua, done) => {
            const files = [`${LUA_PATH}datainfo/accessoryid.lub`, `${LUA_PATH}datainfo/accname.lub`] as const;
            const merge = (names: object) => Object.assign(AccNameTable, names);
            lua.loadLuaKeyValueTable(files, 'AccNameTable', merge, done, undefined, decodeFileName);
        },
    },
    {
        load: (lua, done) => {
            const files = [`${LUA_PATH}datainfo/spriterobeid.lub`, `${LUA_PATH}datainfo/spriterobename.lub`] as const;
            const merge = (names: object) => Object.assign(RobeNameTable, names);
            lua.loadLuaKeyValueTable(files, 'RobeNameTable', merge, done, undefined, decodeFileName);
        },
    },
    {
        load: (lua, done, stage) => {
            const files = [`${LUA_PATH}datainfo/npcidentity.lub`, `${LUA_PATH}datainfo/jobname.lub`] as const;
            const merge = (names: object) => Object.assign(JobNameTable, names);
            const loadRest = () => loadPets(lua, stage);
            lua.loadLuaKeyValueTable(files, 'JobNameTable', merge, done, loadRest, decodeJobName);
        },
    },
    {
        load: (lua, done) => {
            const names = `${LUA_PATH}datainfo/addrandomoptionnametable.lub`;
            const files = [`${LUA_PATH}datainfo/enumvar.lub`, names] as const;
            const merge = (formats: object) => Object.assign(NameTable_VAR, formats);
            lua.loadLuaKeyValueTable(files, 'NameTable_VAR', merge, done);
        },
    },
    { load: (lua, done) => lua.loadItemDBTable(`${LUA_PATH}ItemDBNameTbl.lub`, null, done) },
    { load: (lua, done) => lua.loadWeaponTable(`${LUA_PATH}datainfo/weapontable.lub`, null, done) },
    {
        feature: 'titles',
        load: (lua, done) => lua.loadTitleTable(`${LUA_PATH}datainfo/titletable.lub`, null, done),
    },
    { load: loadSkills },
    { load: (lua, done) => lua.loadStateIconInfo(`${LUA_PATH}stateicon/`, null, done) },
    navigation('navi_map', 'Navi_Map'),
    navigation('navi_mob', 'Navi_Mob'),
    navigation('navi_npc', 'Navi_Npc'),
    navigation('navi_link', 'Navi_Link'),
    navigation('navi_linkdistance', 'Navi_Distance'),
    navigation('navi_npcdistance', 'Navi_NpcDistance'),
    { feature: 'hatEffects', load: (lua, done) => lua.loadHatEffectInfo(done) },
    {
        feature: 'synthesis',
        load: (lua, done) => lua.loadLaphineSysFile(`${LUA_PATH}datainfo/lapineddukddakbox.lub`, null, done),
    },
    {
        feature: 'upgrade',
        load: (lua, done) => lua.loadLaphineUpgFile(`${LUA_PATH}datainfo/lapineupgradebox.lub`, null, done),
    },
    {
        feature: 'reform',
        load: (lua, done) => lua.loadItemReformFile(`${LUA_PATH}ItemReform/ItemReformSystem.lub`, null, done),
    },
    { feature: 'enchanting', load: (lua, done) => lua.loadEnchantListFile(`${LUA_PATH}Enchant/EnchantList`, done) },
    {
        feature: 'mapName',
        load: (lua, done) => {
            const loadMaps = (path: string, _argument: null, loaded: LoadDone) =>
                lua.loadMapTbl(path, renameMaps, loaded);
            lua.tryLoadLuaAliases(loadMaps, listAliases('System/mapInfo.lub'), null, done);
        },
    },
    {
        load: (lua, done) =>
            lua.loadSignBoardList(`${LUA_PATH}SignBoardList.lub`, null, () =>
                lua.loadSignBoardData('SystemEN/Sign_Data.lub', null, done),
            ),
    },
    {
        feature: 'attendance',
        load: (lua, done) => lua.loadAttendanceFile('System/CheckAttendance.lub', null, done),
    },
    {
        load: (lua, done) =>
            lua.tryLoadLuaAliases(lua.loadQuestInfo, listAliases('System/OngoingQuestInfoList.lub'), null, () =>
                lua.loadQuestInfo('SystemEN/OngoingQuests.lub', null, done),
            ),
    },
    {
        feature: 'achievements',
        load: (lua, done) => {
            const merge = (loaded: object | null) => Object.assign(LoadedTables.AchievementTable, loaded);
            lua.extractLuaTable('System/achievement_list.lub', 'achievement_tbl', merge, done);
        },
    },
    {
        feature: 'cashShopBanner',
        load: (lua, done) => lua.loadCashShopBanner(`${LUA_PATH}datainfo/tb_cashshop_banner.lub`, null, done),
    },
];

/** Read by every client. */
export const worldLoads: readonly LuaLoad[] = [
    { load: (lua, done) => lua.loadWorldMapInfo(`${LUA_PATH}worldviewdata/`, done) },
    {
        load: (lua, done) =>
            lua.loadTownInfoFile('System/Towninfo.lub', null, () =>
                lua.loadTownInfoFile('SystemEN/Towninfo.lub', null, done),
            ),
    },
];
