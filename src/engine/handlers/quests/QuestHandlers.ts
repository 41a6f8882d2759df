import { getQuestInfo } from '../../../db/lookups/contents';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { createQuestEntry, getHuntKey, type SentQuest } from '../../../player/quests/createQuestEntry';
import { type HuntTarget, questLog } from '../../../player/quests/questLog';

interface SentLog {
    readonly questCount: number;
    readonly QuestList: readonly SentQuest[];
}

interface SentHunts {
    readonly questCount: number;
    readonly hunt: readonly (Partial<HuntTarget> & { readonly questID?: number })[];
}

function onQuestLog({ questCount, QuestList }: SentLog): void {
    questLog.setQuestList(QuestList.slice(0, questCount).map((quest) => createQuestEntry(quest, quest.active ?? 0)));
}

/**
 * Adds the hunts of the quests. The oldest servers send them after the list of quests, and only that list tells which
 * quests are active.
 */
function onMissions({ questCount, QuestList }: SentLog): void {
    const missions = QuestList.slice(0, questCount).map((quest) =>
        createQuestEntry(quest, questLog.get(quest.questID)?.active ?? 1),
    );
    questLog.setQuestList([...questLog.list(), ...missions]);
}

function onHuntUpdate({ questCount, hunt }: SentHunts): void {
    for (const update of hunt.slice(0, questCount)) {
        const key = getHuntKey(update);
        const questID = update.questID ?? questLog.findByHunt(key)?.questID;
        if (!questID) continue;
        if (questLog.get(questID)) questLog.updateMissionHunt(update, questID, key);
        else questLog.addQuest(createQuestEntry({ questID, hunt: [update] }, 1));
    }
}

function announceHunt(questId: number, { mobName, huntCount, maxCount }: HuntTarget): void {
    const progress = `${huntCount}/${maxCount}`;
    const line = `Mission [${getQuestInfo(questId).Title}], you killed [${mobName}]. (${progress})`;
    chatLog.add(line, ChatType.ADMIN | ChatType.SELF, ChatFilter.QUEST);
    getPlayer()?.dialog.set(`${mobName} [${huntCount === maxCount ? 'Completed' : progress}]`, 'yellow');
}

export const QuestHandlers = {
    init(): void {
        const { ZC } = PACKET;
        questLog.onHunt(announceHunt);
        hookPackets([
            handle([ZC.ALL_QUEST_LIST, ZC.ALL_QUEST_LIST_V2, ZC.ALL_QUEST_LIST_V3, ZC.ALL_QUEST_LIST_V4], onQuestLog),
            handle(ZC.ALL_QUEST_MISSION, onMissions),
            handle([ZC.ADD_QUEST, ZC.ADD_QUEST2, ZC.ADD_QUEST3], (quest) =>
                questLog.addQuest(createQuestEntry(quest, quest.active || 1)),
            ),
            handle(
                [ZC.UPDATE_MISSION_HUNT, ZC.UPDATE_MISSION_HUNT2, ZC.UPDATE_MISSION_HUNT3, ZC.UPDATE_MISSION_HUNT4],
                onHuntUpdate,
            ),
            handle(ZC.ACTIVE_QUEST, ({ questID, active }) => questLog.toggleQuestActive(questID, active)),
            handle(ZC.DEL_QUEST, ({ questID }) => questLog.removeQuest(questID)),
        ]);
    },
};
