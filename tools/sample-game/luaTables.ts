/*
 * Keeps small Lua sources as text, keyed by backslash paths, and turns them into named files. Some
 * sources lean on names that others set: accname.lub reads ACCESSORY_IDs from accessoryid.lub,
 * hateffectinfo.lub reads HatEFID from hateffectids.lub, and the world list refers to
 * WORLD_MEADOWS and Meadow_Table. Such a name has to change in both places at once. The navigation
 * tables are spread in near the end, so one of them would replace an earlier entry with the same
 * path.
 */
import { LUA_FOLDER } from './archiveFolders';
import { ENCHANT_LIST } from './content/enchantList';
import { navigationTables } from './content/navigationTables';

/** The meadow's Lua tables, by their place below the game's root. */
const TABLES: Readonly<Record<string, string>> = {
    [`${LUA_FOLDER}\\datainfo\\accessoryid.lub`]: 'ACCESSORY_IDs = { ACCESSORY_STRAW_HAT = 9001 }',
    [`${LUA_FOLDER}\\datainfo\\accname.lub`]: 'AccNameTable = { [ACCESSORY_IDs.ACCESSORY_STRAW_HAT] = "_straw_hat" }',
    [`${LUA_FOLDER}\\datainfo\\titletable.lub`]: 'title_tbl = { [1001] = "Friend of the Meadow" }',
    [`${LUA_FOLDER}\\skillinfoz\\jobinheritlist.lub`]: 'JOB_INHERIT_LIST = { [JOBID.JT_SWORDMAN] = JOBID.JT_NOVICE }',
    [`${LUA_FOLDER}\\hateffectinfo\\hateffectids.lub`]: 'HatEFID = { HAT_EF_Fireflies = 1, HAT_EF_Glow = 2 }',
    [`${LUA_FOLDER}\\hateffectinfo\\hateffectinfo.lub`]: `
hatEffectTable = {
    [HatEFID.HAT_EF_Fireflies] = { resourceFileName = "hearthvale\\\\gold.str" },
    [HatEFID.HAT_EF_Glow] = { hatEffectID = 201 },
}`,
    [`${LUA_FOLDER}\\hateffectinfo\\footprinteffectinfo.lub`]: 'FootPrintEffectTable = {}',
    // These tables are empty, because the built-in statuses are enough. The game only reports missing files.
    [`${LUA_FOLDER}\\stateicon\\efstids.lub`]: 'EFST_IDs = {}',
    [`${LUA_FOLDER}\\stateicon\\stateiconimginfo.lub`]: 'StateIconImgList = {}',
    [`${LUA_FOLDER}\\stateicon\\stateiconinfo.lub`]: 'StateIconList = {}',
    [`${LUA_FOLDER}\\Enchant\\EnchantList_f.lub`]: 'Table = {}',
    [`${LUA_FOLDER}\\Enchant\\EnchantList.lub`]: ENCHANT_LIST,
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_language.lub`]: 'WORLD_MEADOWS = "The Meadows"',
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_list.lub`]:
        'World_List = { { WORLD_MEADOWS, "Meadow_Table", "", "worldmap.jpg" } }',
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_table.lub`]: `Meadow_Table = {
    { 1, "new_zone01.rsw", 560, 360, 720, 520, "The Mill", "1 ~ 5" },
    { 2, "new_zone03.rsw", 570, 540, 710, 680, "Apple Trees", "" },
}`,
    [`${LUA_FOLDER}\\datainfo\\tb_cashshop_banner.lub`]: `function set_cashshop_banner()
    add_cashshop_banner("banner_harvest.bmp", "")
    add_cashshop_banner("banner_hats.bmp", "")
end`,
    ...navigationTables,
    'System\\Towninfo.lub':
        'function main() AddTownInfo("new_zone01", "Miller", 50, 60, 0) AddTownInfo("new_zone01", "Guide", 42, 44, 4) end',
};

/**
 * Encodes the plain Lua text as UTF-8, with new bytes at each call. The doubled backslashes in the
 * keys give single ones in the file names. The four in "hearthvale\\\\gold.str" leave two in the
 * Lua text, which Lua then reads as one.
 */
export const luaTableFiles = (): [name: string, bytes: Uint8Array][] =>
    Object.entries(TABLES).map(([name, text]) => [name, new TextEncoder().encode(text)]);
