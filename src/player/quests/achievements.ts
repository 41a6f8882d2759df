/*
 * Keeps the achievement progress in `Session.Achievement` instead of in the class, merges the
 * server's news into it and tells listeners after a change. Lookups go through `summary`, so
 * before the first news they find nothing instead of failing. The end of a stay drops the
 * progress.
 */
import { Emitter } from '../../core/Emitter';
import { type AchievementState, type AchievementSummary, Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';

type AchievementNews = Omit<AchievementSummary, 'list' | 'total_achievements'> & {
    readonly ach_list: readonly AchievementState[];
    /** The number of completed achievements, which the server sends only with the full list. */
    readonly total_achievements?: number;
};

/**
 * The player's progress with the game's achievements. `Session.Achievement` stays absent until the server has sent it.
 */
class Achievements {
    private readonly changed = new Emitter();
    /**
     * Has to stay below `changed`, because field initializers run in order.
     */
    readonly onChange = this.changed.on;

    get summary(): Readonly<AchievementSummary> | undefined {
        return Session.Achievement;
    }

    get(id: number): AchievementState | undefined {
        return this.summary?.list[id];
    }

    listCompleted(): AchievementState[] {
        // `filter` returns a new array, so a caller can sort it without touching the kept list.
        return Object.values(this.summary?.list ?? {}).filter(({ completed }) => completed > 0);
    }

    learn({
        ach_list,
        total_achievements,
        total_points,
        rank,
        current_rank_points,
        next_rank_points,
    }: AchievementNews) {
        const { list = {}, total_achievements: knownTotal = 0 } = this.summary ?? {};
        // Merges in place: an entry with a known id replaces the old one, and the others stay.
        for (const entry of ach_list) list[entry.ach_id] = entry;
        Session.Achievement = {
            total_achievements: total_achievements ?? knownTotal,
            total_points,
            rank,
            current_rank_points,
            next_rank_points,
            list,
        };
        this.changed.emit();
    }

    markRewarded(id: number): void {
        const entry = this.get(id);
        if (!entry) return;
        // From now on `describeAchievement` reports no open reward for this id.
        entry.reward = 1;
        this.changed.emit();
    }

    clear(): void {
        Session.Achievement = undefined;
        this.changed.emit();
    }
}

export const achievements = new Achievements();

spans.stay.onEnd(() => achievements.clear());
