import { after } from '../../core/after';
import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { QuestRewardItem } from '../../db/state/contentRecords';

const MOST_TRACKED = 4;
/** Timers stand still while a phone sleeps, so the log looks at the system's clock once a minute. */
const LONGEST_WAIT_MS = 60_000;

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
    /** The quest's text, line by line. */
    readonly description: readonly string[];
    readonly icon: string;
    readonly npc_spr: string | null;
    readonly npc_navi: string | null;
    readonly npc_pos_x: number | null;
    readonly npc_pos_y: number | null;
    readonly reward_item_list: readonly QuestRewardItem[];
    readonly reward_exp_base: number;
    readonly reward_exp_job: number;
    /** 1 while the quest is active. */
    active: number;
    /** When the quest began, in seconds since 1970. */
    readonly start_time: number | null;
    readonly end_time: number | null;
    readonly count: number;
    /**
     * The monsters to hunt, by the hunt's id, or by the monster's id if the hunt has none. JavaScript sorts such
     * whole-number keys, so the hunts are listed by ascending id.
     */
    readonly hunt_list: Readonly<Record<number, HuntTarget>>;
}

export const isCoolingDown = ({ end_time }: QuestEntry): boolean => (end_time ?? 0) > Date.now() / 1000;

export const describeProgress = ({ huntCount, maxCount }: HuntTarget): string => ` ( ${huntCount} / ${maxCount} )`;

/** What has changed in the log. With `added` and `tracked`, only the given quest has changed. */
export type QuestChange =
    { readonly kind: 'added' | 'tracked'; readonly quest: QuestEntry } | { readonly kind: 'listed' | 'hunted' };

class QuestLog {
    private readonly quests = new Map<number, QuestEntry>();
    /** Ids of the quests that the player has removed from the tracker. */
    private readonly untracked = new Set<number>();
    private readonly changed = new Emitter<[QuestChange]>();
    readonly onChange = this.changed.on;
    private readonly hunted = new Emitter<[questId: number, target: HuntTarget]>();
    /** Tells when a hunt's count, or the number that it needs, has changed. */
    readonly onHunt = this.hunted.on;
    private stopWaiting: (() => void) | undefined;

    get(questId: number): QuestEntry | undefined {
        return this.quests.get(questId);
    }

    /** The quests by ascending id. */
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

    /** Takes over the full list of quests from the server. */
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

    /** Sets a timer for the end of a quest's waiting time, which no packet announces. */
    private awaitCooldown(): void {
        this.stopWaiting?.();
        const ends = this.list().flatMap((quest) => (isCoolingDown(quest) ? Number(quest.end_time) * 1000 : []));
        if (ends.length === 0) return;
        const firstEnd = Math.min(...ends);
        this.stopWaiting = after(Math.min(firstEnd - Date.now(), LONGEST_WAIT_MS), () => {
            this.awaitCooldown();
            if (firstEnd <= Date.now()) this.changed.emit({ kind: 'listed' });
        });
    }
}

export const questLog = new QuestLog();

spans.stay.onEnd(() => questLog.clear());
