/*
 * Gives the rest of the program read access to the content in `LoadedTables`. The tables are
 * looked up anew at each call, so content that is loaded later is found too. Functions that return
 * a whole table pass on the table itself and not a copy, so a change by the caller would reach
 * everyone. Lookups of a single entry have a substitute for unknown ids: a placeholder quest, an
 * empty text or null.
 */
import type {
    AchievementRecord,
    AttendanceInfo,
    CashShopBanner,
    HatEffectRecord,
    QuestRecord,
    ReputeGroup,
    ReputeInfo,
} from '../state/contentRecords';
import { LoadedTables } from '../state/LoadedTables';

/**
 * Builds a new object for each call, so callers never share the placeholder or its lists.
 */
export const createUnknownQuest = (): QuestRecord => ({
    Title: 'Unknown Quest',
    Description: [],
    Summary: 'Uknown Quest',
    IconName: '',
    NpcSpr: null,
    NpcNavi: null,
    NpcPosX: null,
    NpcPosY: null,
    RewardItemList: [],
    RewardEXP: 0,
    RewardJEXP: 0,
});

/**
 * The index lies between 0 and the last position: with three lines, a random 0.9 gives 1.8,
 * rounded to 2. An empty list gives undefined.
 */
const pickLine = (lines: readonly string[]): string | undefined =>
    lines[Math.round(Math.random() * (lines.length - 1))];

export function getQuestInfo(questId: number): QuestRecord {
    // The placeholder isn't put into the table, so a quest that is loaded later is still found.
    return LoadedTables.QuestTable[questId] ?? createUnknownQuest();
}

export function getAllTitles(): Record<string, string> {
    return LoadedTables.TitleTable;
}

export function getTitleString(titleId: number): string {
    return LoadedTables.TitleTable[titleId] ?? '';
}

export function getAchievementTable(): Record<string, AchievementRecord> {
    return LoadedTables.AchievementTable;
}

export function getCheckAttendanceInfo(): AttendanceInfo {
    return LoadedTables.AttendanceInfo;
}

export function getCashShopBannerTable(): readonly CashShopBanner[] {
    return LoadedTables.CashShopBannerList;
}

export function getReputeGroup(): Record<string, ReputeGroup> {
    return LoadedTables.ReputeGroupTable;
}

export function getReputeGroupList(groupId: number): ReputeGroup['ReputeList'] | null {
    // Null stands for an unknown group as well as for a group without a list.
    return LoadedTables.ReputeGroupTable[groupId]?.ReputeList ?? null;
}

export function getReputeInfo(): Record<string, ReputeInfo> {
    return LoadedTables.ReputeInfoTable;
}

export function getReputeData(reputeId: number): ReputeInfo | null {
    return LoadedTables.ReputeInfoTable[reputeId] ?? null;
}

export function getHatResource(hatEffectId: number): HatEffectRecord | null {
    return LoadedTables.hatEffectTable[hatEffectId] ?? null;
}

/** Returns a random joke, for the skill that freezes enemies with one. */
export function getRandomJoke(): string | undefined {
    return pickLine(LoadedTables.JokeList);
}

export function getRandomScream(): string | undefined {
    return pickLine(LoadedTables.ScreamList);
}
