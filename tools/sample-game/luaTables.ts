const LUA_FOLDER = 'data\\luafiles514\\lua files';

/** The meadow's Lua tables, by their place below the game's root. */
const TABLES: Readonly<Record<string, string>> = {
    'System\\itemInfo.lua': `
tbl = {
    [501] = {
        unidentifiedDisplayName = "Red Flask", unidentifiedResourceName = "red_flask",
        unidentifiedDescriptionName = { "A flask of something red." },
        identifiedDisplayName = "Berry Draught", identifiedResourceName = "red_flask",
        identifiedDescriptionName = { "Pressed from the berries of the meadow.", "^777777Restores some HP.^000000" },
        slotCount = 0, ClassNum = 0
    },
    [1201] = {
        unidentifiedDisplayName = "Knife", unidentifiedResourceName = "knife",
        unidentifiedDescriptionName = { "Something sharp." },
        identifiedDisplayName = "Bread Knife", identifiedResourceName = "knife",
        identifiedDescriptionName = { "Good for bread, and not bad against thistles.", "Attack: 17" },
        slotCount = 3, ClassNum = 1
    },
}`,
    [`${LUA_FOLDER}\\ItemDBNameTbl.lub`]: 'ItemDBNameTbl = { Berry_Draught = 501, Bread_Knife = 1201 }',
    [`${LUA_FOLDER}\\datainfo\\accessoryid.lub`]: 'ACCESSORY_IDs = { ACCESSORY_STRAW_HAT = 9001 }',
    [`${LUA_FOLDER}\\datainfo\\accname.lub`]: 'AccNameTable = { [ACCESSORY_IDs.ACCESSORY_STRAW_HAT] = "_straw_hat" }',
    [`${LUA_FOLDER}\\datainfo\\titletable.lub`]: 'title_tbl = { [1001] = "Friend of the Meadow" }',
    [`${LUA_FOLDER}\\skillinfoz\\skillid.lub`]: 'SKID = { NV_BASIC = 1, NV_FIRSTAID = 142 }',
    [`${LUA_FOLDER}\\skillinfoz\\skilldescript.lub`]: `
SKILL_DESCRIPT = {
    [SKID.NV_BASIC] = { "Basic Skill", "What everyone learns first." },
    [SKID.NV_FIRSTAID] = { "First Aid", "A bandage and a kind word." },
}`,
    [`${LUA_FOLDER}\\skillinfoz\\skillinfolist.lub`]: `
SKILL_INFO_LIST = {
    [SKID.NV_BASIC] = { "NV_BASIC"; SkillName = "Basic Skill", MaxLv = 9, SpAmount = {}, AttackRange = {} },
    [SKID.NV_FIRSTAID] = { "NV_FIRSTAID"; SkillName = "First Aid", MaxLv = 1, SpAmount = { 3 }, AttackRange = { 1 } },
}`,
    [`${LUA_FOLDER}\\skillinfoz\\jobinheritlist.lub`]: 'JOB_INHERIT_LIST = { [JOBID.JT_SWORDMAN] = JOBID.JT_NOVICE }',
    [`${LUA_FOLDER}\\skillinfoz\\skilltreeview.lub`]:
        'SKILL_TREEVIEW_FOR_JOB = { [JOBID.JT_NOVICE] = { [0] = SKID.NV_BASIC, [1] = SKID.NV_FIRSTAID } }',
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_language.lub`]: 'WORLD_MEADOWS = "The Meadows"',
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_list.lub`]:
        'World_List = { { WORLD_MEADOWS, "Meadow_Table", "", "worldmap.jpg" } }',
    [`${LUA_FOLDER}\\worldviewdata\\worldviewdata_table.lub`]:
        'Meadow_Table = { { 1, "new_zone01.rsw", 600, 480, 680, 560, "Hearth Meadow", "1 ~ 5" } }',
    'System\\Towninfo.lub': 'function main() AddTownInfo("new_zone01", "Miller", 50, 60, 0) end',
    'System\\OngoingQuestInfoList.lub': `
QuestInfoList = {
    [7001] = {
        Title = "Thistles Again", Summary = "Clear the path to the mill.",
        Description = { "The miller cannot reach his mill.", "Drive off five thistlebacks." },
        RewardEXP = "50", RewardItemList = { { ItemID = 501, ItemNum = 5 } }
    },
}`,
};

export const luaTableFiles = (): [name: string, bytes: Uint8Array][] =>
    Object.entries(TABLES).map(([name, text]) => [name, new TextEncoder().encode(text)]);
