import { getQuestInfo } from '../../db/lookups/contents';
import type { HuntTarget, QuestEntry } from './questLog';

const DEFAULT_ICON = 'ico_nq.bmp';

/** The fields of a quest that all versions of the server's packets have in common. */
export interface SentQuest {
    readonly questID: number;
    readonly active?: number;
    readonly quest_svrTime?: number;
    readonly quest_endTime?: number;
    readonly hunt?: readonly Partial<HuntTarget>[];
}

/** The key of a hunt in a quest. Older packets name a hunt by its monster instead of its own id. */
export const getHuntKey = ({ huntID, mobGID }: Partial<HuntTarget>): number => huntID || mobGID || 0;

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

/** Combines a quest from the server with its text from the quest table. */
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
        hunt_list: Object.fromEntries(hunt.map((target) => [getHuntKey(target), createTarget(target)])),
    };
}
