import { getQuestInfo } from '../../../db/lookups/contents';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { Quest } from '../../../windows/quests/Quest/Quest';
import { type HuntTarget, type QuestEntry, QuestLog } from '../../../windows/quests/Quest/QuestLog';

const DEFAULT_ICON = 'ico_nq.bmp';

/** What the versions of the packets have in common. */
interface SentQuest {
    readonly questID: number;
    readonly active?: number;
    readonly quest_svrTime?: number;
    readonly quest_endTime?: number;
    readonly hunt?: readonly Partial<HuntTarget>[];
}

interface SentLog {
    readonly questCount: number;
    readonly QuestList: readonly SentQuest[];
}

interface SentHunts {
    readonly questCount: number;
    readonly hunt: readonly (Partial<HuntTarget> & { readonly questID?: number })[];
}

/** Older packets know a hunt by its monster. */
const keyOf = ({ huntID, mobGID }: Partial<HuntTarget>): number => huntID || mobGID || 0;

const createTarget = (sent: Partial<HuntTarget>): HuntTarget => ({
    huntID: sent.huntID ?? null,
    huntIDCount: sent.huntIDCount ?? 0,
    mobType: sent.mobType ?? null,
    mobGID: sent.mobGID ?? null,
    lvlMin: sent.lvlMin ?? null,
    lvlMax: sent.lvlMax ?? null,
    huntCount: sent.huntCount ?? 0,
    maxCount: sent.maxCount ?? 0,
    mobName: sent.mobName ?? '',
});

export function createQuestEntry(
    { questID, quest_svrTime, quest_endTime, hunt = [] }: SentQuest,
    active: number,
): QuestEntry {
    const info = getQuestInfo(questID);
    return {
        questID,
        title: info.Title ?? '',
        summary: info.Summary ?? '',
        description: [info.Description ?? []].flat(),
        icon: info.IconName || DEFAULT_ICON,
        npc_spr: info.NpcSpr ?? null,
        npc_navi: info.NpcNavi ?? null,
        npc_pos_x: info.NpcPosX ?? null,
        npc_pos_y: info.NpcPosY ?? null,
        reward_item_list: info.RewardItemList ?? [],
        reward_exp_base: info.RewardEXP ?? 0,
        reward_exp_job: info.RewardJEXP ?? 0,
        active,
        start_time: quest_svrTime ?? null,
        end_time: quest_endTime ?? null,
        count: hunt.length,
        hunt_list: Object.fromEntries(hunt.map((target) => [keyOf(target), createTarget(target)])),
    };
}

function onQuestLog({ questCount, QuestList }: SentLog): void {
    Quest.setQuestList(QuestList.slice(0, questCount).map((quest) => createQuestEntry(quest, quest.active ?? 0)));
}

/** The hunts of the quests that the oldest list has named; only that list tells which are active. */
function onMissions({ questCount, QuestList }: SentLog): void {
    const missions = QuestList.slice(0, questCount).map((quest) =>
        createQuestEntry(quest, QuestLog.quests.get(quest.questID)?.active ?? 1),
    );
    Quest.setQuestList([...QuestLog.list(), ...missions]);
}

function onHuntUpdate({ questCount, hunt }: SentHunts): void {
    for (const update of hunt.slice(0, questCount)) {
        const key = keyOf(update);
        const questID = update.questID ?? Quest.getQuestIDByServerID(key);
        if (Quest.questExists(questID)) Quest.updateMissionHunt(update, questID, key);
        else if (questID > 0) Quest.addQuest(createQuestEntry({ questID, hunt: [update] }, 1));
    }
}

export const QuestHandlers = {
    init(): void {
        const { ZC } = PACKET;
        hookPackets([
            handle([ZC.ALL_QUEST_LIST, ZC.ALL_QUEST_LIST_V2, ZC.ALL_QUEST_LIST_V3, ZC.ALL_QUEST_LIST_V4], onQuestLog),
            handle(ZC.ALL_QUEST_MISSION, onMissions),
            handle([ZC.ADD_QUEST, ZC.ADD_QUEST2, ZC.ADD_QUEST3], (quest) =>
                Quest.addQuest(createQuestEntry(quest, quest.active || 1)),
            ),
            handle(
                [ZC.UPDATE_MISSION_HUNT, ZC.UPDATE_MISSION_HUNT2, ZC.UPDATE_MISSION_HUNT3, ZC.UPDATE_MISSION_HUNT4],
                onHuntUpdate,
            ),
            handle(ZC.ACTIVE_QUEST, ({ questID, active }) => Quest.toggleQuestActive(questID, active)),
            handle(ZC.DEL_QUEST, ({ questID }) => Quest.removeQuest(questID)),
        ]);
    },
};
