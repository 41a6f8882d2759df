/*
 * Fills LoadedTables.QuestTable from QuestInfoList. PASS replaces missing fields with defaults and
 * calls AddQuestInfo first, then adds the rewards and description lines one by one to the record
 * it made. Records go straight into the shared table, so quests read before an error remain.
 */
import { findEntry } from '../../findEntry';
import type { QuestRecord } from '../../state/contentRecords';
import { LoadedTables } from '../../state/LoadedTables';
import { loadLuaTable } from '../luaLoads';
import { serverText, textOrNull, userText } from '../machine/luaText';

/**
 * An entry that isn't a table still becomes a quest, made of defaults only. Experience goes
 * through tonumber: the text '500' gives 500, while 'abc' gives nil and so 0. Without a
 * QuestInfoList the pass ends early, and the load still counts as loaded.
 */
const PASS = `
if type(QuestInfoList) ~= 'table' then return end
local function table_or_empty(value) return type(value) == 'table' and value or {} end
for id, entry in pairs(QuestInfoList) do
    local quest = table_or_empty(entry)
    if not AddQuestInfo(id, quest.Title or 'Unknown Quest', quest.Summary or 'Unknown Quest', quest.IconName or '',
        quest.NpcSpr or '', quest.NpcNavi or '', quest.NpcPosX or 0, quest.NpcPosY or 0,
        tonumber(quest.RewardEXP) or 0, tonumber(quest.RewardJEXP) or 0) then return end
    for _, reward in pairs(table_or_empty(quest.RewardItemList)) do
        if not AddQuestRewardItem(id, reward.ItemID, reward.ItemNum) then return end
    end
    for _, line in pairs(table_or_empty(quest.Description)) do
        if not AddQuestDescription(id, line or 'No description available') then return end
    end
end`;

function findQuest(id: number): QuestRecord {
    const quest = findEntry(LoadedTables.QuestTable, id);
    if (!quest) throw new Error(`quest ${id} was not added`);
    return quest;
}

const globals = {
    AddQuestInfo(id: number, title: unknown, summary: unknown, icon: unknown, ...rest: unknown[]): number {
        // These names follow the order of the arguments in PASS after the icon, so both places
        // have to change together.
        const [sprite, navigation, x, y, experience, jobExperience] = rest;
        // A quest that is already there is replaced, and its lists start empty.
        LoadedTables.QuestTable[id] = {
            Title: serverText(title),
            Summary: serverText(summary),
            IconName: userText(icon),
            Description: [],
            NpcSpr: textOrNull(sprite),
            NpcNavi: textOrNull(navigation),
            NpcPosX: x as number,
            NpcPosY: y as number,
            RewardItemList: [],
            RewardEXP: experience as number,
            RewardJEXP: jobExperience as number,
        };
        return 1;
    },
    AddQuestDescription(id: number, line: unknown): number {
        findQuest(id).Description.push(serverText(line));
        return 1;
    },
    AddQuestRewardItem(id: number, ItemID: number, ItemNum: number): number {
        findQuest(id).RewardItemList.push({ ItemID, ItemNum });
        return 1;
    },
};

/** Loads the quests' descriptions. Returns whether the file exists, even if it has errors. */
export async function loadQuestInfo(path: string): Promise<boolean> {
    // A file that fails halfway still gives true. False means that it was missing or that the
    // machine was replaced before the load's turn.
    return (await loadLuaTable({ name: 'loadQuestInfo', path, globals, pass: PASS })) !== 'missing';
}
