import type { AchievementState } from '../../core/state/Session';
import { getAchievementTable } from '../../db/lookups/contents';
import type { AchievementRecord } from '../../db/state/contentRecords';
import { achievements } from './achievements';

export const OVERVIEW = 0;
export const ALL_MINORS = -1;
const RECENT_COUNT = 2;

/** Message ids of the categories' names, by an achievement's `major`, then by its `minor`. */
export const AchievementCategories: readonly { readonly name: number; readonly minors: readonly number[] }[] = [
    { name: 2656, minors: [] },
    { name: 2657, minors: [2658, 2659, 2660] },
    { name: 2661, minors: [2662, 2663, 2664, 2665, 2666, 2667] },
    { name: 2668, minors: [2669, 2670] },
    { name: 2671, minors: [2672, 2673] },
    { name: 2674, minors: [2675, 2676, 2677] },
    { name: 2678, minors: [] },
];

export type AchievementFilter = 'complete' | 'incomplete' | 'all';

/** An achievement from the table, with the player's progress. */
export interface AchievementView {
    readonly id: number;
    readonly record: AchievementRecord;
    readonly state: AchievementState | undefined;
    readonly isCompleted: boolean;
    /** Whether the player can still collect a reward for this achievement. */
    readonly hasOpenReward: boolean;
}

export function describeAchievement(id: number): AchievementView {
    const record = getAchievementTable()[id] ?? {};
    const state = achievements.get(id);
    const hasReward = Object.keys(record.reward ?? {}).length > 0;
    return { id, record, state, isCompleted: Boolean(state?.completed), hasOpenReward: hasReward && !state?.reward };
}

/** Lists achievements. A filter hides none; it only decides which come first. */
export function listAchievements(
    major: number,
    minor = ALL_MINORS,
    filter: AchievementFilter = 'all',
): AchievementView[] {
    const rank = ({ isCompleted }: AchievementView) =>
        Number(filter !== 'all' && isCompleted !== (filter === 'complete'));
    return Object.entries(getAchievementTable())
        .filter(([, record]) => record.major === major && (minor === ALL_MINORS || record.minor === minor))
        .map(([id]) => describeAchievement(Number(id)))
        .sort((a, b) => rank(a) - rank(b) || a.id - b.id);
}

export const countCompleted = (views: readonly AchievementView[]): number =>
    views.filter(({ isCompleted }) => isCompleted).length;

export function listRecentAchievements(): AchievementView[] {
    return achievements
        .listCompleted()
        .sort((a, b) => b.completed_at - a.completed_at || a.ach_id - b.ach_id)
        .slice(0, RECENT_COUNT)
        .map(({ ach_id }) => describeAchievement(ach_id));
}

/** How full a gauge is, in percent. If its maximum is 0, any value above 0 fills it. */
export function toPercent(part: number, whole: number): number {
    if (whole > 0) return Math.min((part / whole) * 100, 100);
    return part > 0 ? 100 : 0;
}

export function formatDay(seconds: number): string {
    const day = new Date(seconds * 1000);
    return `${day.getFullYear()}.${day.getMonth() + 1}.${day.getDate()}`;
}
