import { spans } from '../../../core/state/spans';
import type { QuestRewardItem } from '../../../db/state/contentRecords';

const MOST_TRACKED = 4;

export interface HuntTarget {
    readonly huntID: number | null;
    huntIDCount: number;
    readonly mobType: number | null;
    mobGID: number | null;
    readonly lvlMin: number | null;
    readonly lvlMax: number | null;
    huntCount: number;
    maxCount: number;
    readonly mobName: string;
}

export type HuntUpdate = Partial<Pick<HuntTarget, 'huntIDCount' | 'mobGID' | 'huntCount' | 'maxCount'>>;

export interface QuestEntry {
    readonly questID: number;
    readonly title: string;
    readonly summary: string;
    /** Lines. */
    readonly description: readonly string[];
    readonly icon: string;
    readonly npc_spr: string | null;
    readonly npc_navi: string | null;
    readonly npc_pos_x: number | null;
    readonly npc_pos_y: number | null;
    readonly reward_item_list: readonly QuestRewardItem[];
    readonly reward_exp_base: number;
    readonly reward_exp_job: number;
    /** Active when it is 1. */
    active: number;
    /** Seconds since 1970. */
    readonly start_time: number | null;
    readonly end_time: number | null;
    readonly count: number;
    /** By hunt id, or by monster id where a target has none. Whole-number keys are listed in ascending order. */
    readonly hunt_list: Readonly<Record<number, HuntTarget>>;
}

export const isCoolingDown = ({ end_time }: QuestEntry): boolean => (end_time ?? 0) > Date.now() / 1000;

export const describeProgress = ({ huntCount, maxCount }: HuntTarget): string => ` ( ${huntCount} / ${maxCount} )`;

/** The player's quests, for both layouts of the list and for the tracker. */
class QuestStore {
    readonly quests = new Map<number, QuestEntry>();
    /** The quests that the player has taken off the tracker. */
    readonly untracked = new Set<number>();

    /** In ascending id. */
    list(): QuestEntry[] {
        return [...this.quests.values()].sort((a, b) => a.questID - b.questID);
    }

    listTracked(): QuestEntry[] {
        const isTracked = (quest: QuestEntry) =>
            quest.active === 1 && !isCoolingDown(quest) && !this.untracked.has(quest.questID);
        return this.list().filter(isTracked).slice(0, MOST_TRACKED);
    }

    findByHunt(huntKey: number): QuestEntry | undefined {
        return this.list().find(({ hunt_list }) => huntKey in hunt_list);
    }

    /** Gives the target when its count or its maximum has changed. */
    updateHunt(update: HuntUpdate, questId: number, huntKey: number): HuntTarget | undefined {
        const target = this.quests.get(questId)?.hunt_list[huntKey];
        if (!target) return undefined;
        const { huntCount, maxCount } = target;
        target.huntIDCount = update.huntIDCount || target.huntIDCount;
        target.mobGID = update.mobGID || target.mobGID;
        target.maxCount = update.maxCount || maxCount;
        target.huntCount = update.huntCount ?? huntCount;
        return target.huntCount === huntCount && target.maxCount === maxCount ? undefined : target;
    }
}

export const QuestLog = new QuestStore();

spans.stay.onEnd(() => {
    QuestLog.quests.clear();
    QuestLog.untracked.clear();
});
