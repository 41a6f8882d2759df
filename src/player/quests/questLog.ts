import { after } from '../../core/after';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { QuestRewardItem } from '../../db/state/contentRecords';

const MOST_TRACKED = 4;
/** A browser's timers reach no farther than 24 days. */
const LONGEST_WAIT_MS = 86_400_000;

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

/** Of `added` and `tracked`, only that quest's lines are other than before. */
export type QuestChange =
    { readonly kind: 'added' | 'tracked'; readonly quest: QuestEntry } | { readonly kind: 'listed' | 'hunted' };

/** The player's quests, as the map server tells them. */
class QuestLog {
    private readonly quests = new Map<number, QuestEntry>();
    /** The quests that the player has taken off the tracker. */
    private readonly untracked = new Set<number>();
    private readonly changed = new Emitter<[QuestChange]>();
    /** Tells after every change. */
    readonly onChange = this.changed.on;
    private readonly hunted = new Emitter<[questId: number, target: HuntTarget]>();
    /** Tells when a hunt has moved on, or wants another number than before. */
    readonly onHunt = this.hunted.on;
    private stopWaiting: (() => void) | undefined;

    get(questId: number): QuestEntry | undefined {
        return this.quests.get(questId);
    }

    /** In ascending id. */
    list(): QuestEntry[] {
        return [...this.quests.values()].sort((a, b) => a.questID - b.questID);
    }

    isTracked({ questID }: QuestEntry): boolean {
        return !this.untracked.has(questID);
    }

    listTracked(): QuestEntry[] {
        const isShown = (quest: QuestEntry) => quest.active === 1 && !isCoolingDown(quest) && this.isTracked(quest);
        return this.list().filter(isShown).slice(0, MOST_TRACKED);
    }

    findByHunt(huntKey: number): QuestEntry | undefined {
        return this.list().find(({ hunt_list }) => huntKey in hunt_list);
    }

    /** The server has told the whole log. */
    setQuestList(quests: readonly QuestEntry[]): void {
        this.quests.clear();
        for (const quest of quests) this.quests.set(quest.questID, quest);
        this.awaitCooldown();
        this.changed.emit({ kind: 'listed' });
    }

    addQuest(quest: QuestEntry): void {
        const isKnown = this.quests.has(quest.questID);
        this.quests.set(quest.questID, quest);
        this.awaitCooldown();
        this.changed.emit(isKnown ? { kind: 'listed' } : { kind: 'added', quest });
    }

    removeQuest(questId: number): void {
        if (this.quests.delete(questId)) this.changed.emit({ kind: 'listed' });
    }

    toggleQuestActive(questId: number, active: number): void {
        const quest = this.get(questId);
        if (!quest) return;
        quest.active = active;
        this.changed.emit({ kind: 'listed' });
    }

    toggleTracked(quest: QuestEntry): void {
        if (!this.untracked.delete(quest.questID)) this.untracked.add(quest.questID);
        this.changed.emit({ kind: 'tracked', quest });
    }

    updateMissionHunt(update: HuntUpdate, questId: number, huntKey: number): void {
        const target = this.get(questId)?.hunt_list[huntKey];
        if (!target) return;
        const { huntCount, maxCount } = target;
        target.huntIDCount = update.huntIDCount || target.huntIDCount;
        target.mobGID = update.mobGID || target.mobGID;
        target.maxCount = update.maxCount || maxCount;
        target.huntCount = update.huntCount ?? huntCount;
        if (target.huntCount === huntCount && target.maxCount === maxCount) return;
        this.hunted.emit(questId, target);
        this.changed.emit({ kind: 'hunted' });
    }

    clear(): void {
        this.untracked.clear();
        this.setQuestList([]);
    }

    /** No packet tells that a quest's waiting time is over. */
    private awaitCooldown(): void {
        this.stopWaiting?.();
        const ends = this.list().flatMap((quest) => (isCoolingDown(quest) ? Number(quest.end_time) * 1000 : []));
        if (ends.length === 0) return;
        const waitMs = Math.min(...ends) - Date.now();
        this.stopWaiting = after(Math.min(waitMs, LONGEST_WAIT_MS), () => {
            this.awaitCooldown();
            this.changed.emit({ kind: 'listed' });
        });
    }
}

export const questLog = new QuestLog();

spans.stay.onEnd(() => questLog.clear());
