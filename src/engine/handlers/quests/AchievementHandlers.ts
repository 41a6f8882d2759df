import { type AchievementState, type AchievementSummary, Session } from '../../../core/state/Session';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getAchievementTable } from '../../../db/lookups/contents';
import { getMessage } from '../../../db/lookups/messages';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { Announce } from '../../../windows/chat/Announce/Announce';
import { Achievement } from '../../../windows/quests/Achievement/Achievement';
import { showEffect } from '../units/unitEffects';

type Update = PacketOf<typeof PACKET.ZC.ACH_UPDATE> & Partial<Pick<AchievementSummary, 'total_achievements'>>;

const MSG_COMPLETED = 2681;
const BANNER = { width: '100%', height: 50, fontSize: 20, life: 10_000 } as const;

function store({
    ach_list,
    total_achievements,
    total_points,
    rank,
    current_rank_points,
    next_rank_points,
}: Update): void {
    const list = Session.Achievement?.list ?? {};
    for (const entry of ach_list) list[entry.ach_id] = entry;
    Session.Achievement = {
        total_achievements: total_achievements ?? Session.Achievement?.total_achievements ?? 0,
        total_points,
        rank,
        current_rank_points,
        next_rank_points,
        list,
    };
    Achievement.updateHeaderAndView();
}

function celebrateIfNew({ ach_id, completed }: AchievementState): void {
    const title = getAchievementTable()[ach_id]?.title;
    if (!completed || Session.Achievement?.list[ach_id]?.completed || !title) return;
    Announce.show(fillPlaceholders(getMessage(MSG_COMPLETED), title), '#FFFFFF', BANNER);
    const player = getPlayer();
    if (player) showEffect(player, EffectIds.EF_ACH_COMPLETE);
}

export const AchievementHandlers = {
    init(): void {
        const { ZC } = PACKET;
        hookPackets([
            handle(ZC.ALL_ACH_LIST, store),
            handle(ZC.ACH_UPDATE, (update) => {
                update.ach_list.forEach(celebrateIfNew);
                store(update);
            }),
            handle(ZC.REQ_ACH_REWARD_ACK, ({ failed, ach_id }) => {
                Achievement.settleClaim();
                const entry = Session.Achievement?.list[ach_id];
                if (entry && !failed) entry.reward = 1;
                Achievement.updateHeaderAndView();
            }),
        ]);
    },
};
