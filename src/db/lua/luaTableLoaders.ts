/*
 * Collects the functions that create Lua machines and load tables into them in one object, so that
 * code can take the whole set as a single value. Building the object calls none of them; work
 * starts when a caller uses a property. The object has no state of its own, so whatever must last
 * between two calls is kept behind the functions or passed on by the caller. A call of
 * clearModuleCache through this object has the object as its this, not LuaModuleLoader, so
 * clearCache must not rely on this being its class.
 */
import { extractLuaTable } from './extractLuaTable';
import { loadAttendanceFile } from './loaders/loadAttendanceFile';
import { loadCashShopBanner } from './loaders/loadCashShopBanner';
import { loadEnchantListFile } from './loaders/loadEnchantListFile';
import { loadHatEffectInfo } from './loaders/loadHatEffectInfo';
import { loadItemDBTable } from './loaders/loadItemDBTable';
import { loadItemInfo } from './loaders/loadItemInfo';
import { loadItemReformFile } from './loaders/loadItemReformFile';
import { loadJobInheritList } from './loaders/loadJobInheritList';
import { loadLaphineSysFile } from './loaders/loadLaphineSysFile';
import { loadLaphineUpgFile } from './loaders/loadLaphineUpgFile';
import { loadMapTbl } from './loaders/loadMapTbl';
import { loadPetEvolutionFile } from './loaders/loadPetEvolutionFile';
import { loadPetInfo } from './loaders/loadPetInfo';
import { loadQuestInfo } from './loaders/loadQuestInfo';
import { loadSignBoardData } from './loaders/loadSignBoardData';
import { loadSignBoardList } from './loaders/loadSignBoardList';
import { loadSkillInfoList } from './loaders/loadSkillInfoList';
import { loadStateIconInfo } from './loaders/loadStateIconInfo';
import { loadTitleTable } from './loaders/loadTitleTable';
import { loadTownInfoFile } from './loaders/loadTownInfoFile';
import { loadWeaponTable } from './loaders/loadWeaponTable';
import { loadWorldMapInfo } from './loaders/loadWorldMapInfo';
import { loadLuaKeyValueTable } from './loadLuaKeyValueTable';
import { endLuaLoads } from './luaLoads';
import { createLuaVMs } from './machine/createLuaVMs';
import { LuaModuleLoader } from './modules/LuaModuleLoader';
import { tryLoadLuaAliases } from './modules/tryLoadLuaAliases';

/**
 * All functions with which the database loads the game's Lua tables. Loads in one Lua machine run in the order of their
 * calls, whenever their files arrive: the reform and enchant tables need the item names that were loaded before them.
 */
export const luaTableLoaders = {
    createLuaVMs,
    endLuaLoads,
    clearModuleCache: LuaModuleLoader.clearCache,

    tryLoadLuaAliases,
    loadLuaKeyValueTable,
    extractLuaTable,

    loadItemInfo,
    loadItemDBTable,
    loadItemReformFile,
    loadEnchantListFile,
    loadLaphineSysFile,
    loadLaphineUpgFile,

    loadSkillInfoList,
    loadJobInheritList,
    loadWeaponTable,

    loadWorldMapInfo,
    loadTownInfoFile,
    loadMapTbl,
    loadSignBoardList,
    loadSignBoardData,

    loadQuestInfo,
    loadTitleTable,
    loadAttendanceFile,
    loadCashShopBanner,

    loadStateIconInfo,
    loadPetInfo,
    loadPetEvolutionFile,
    loadHatEffectInfo,
};

/**
 * Derived from the object, so a loader that is added or changed above changes this type too, and
 * an object that is to serve as a LuaTableSource must then follow. Parameters and results are part
 * of it: a replacement with incompatible ones doesn't compile.
 */
export type LuaTableSource = typeof luaTableLoaders;
