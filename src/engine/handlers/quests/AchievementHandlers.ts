import type { AchievementState } from '../../../core/state/Session';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getAchievementTable } from '../../../db/lookups/contents';
import { getMessage } from '../../../db/lookups/messages';
import { EffectIds } from '../../../db/tables/skills/EffectIds';
import { getPlayer } from '../../../entities/getPlayer';
import { handle, hookPackets } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { achievements } from '../../../player/quests/achievements';
import { Announce } from '../../../windows/chat/Announce';
import { Achievement } from '../../../windows/quests/Achievement/Achievement';
import { showEffect } from '../units/unitEffects';

const MSG_COMPLETED = 2681;
const BANNER = { width: '100%', height: 50, fontSize: 20, life: 10_000 } as const;

function celebrateIfNew({ ach_id, completed }: AchievementState): void {
    const title = getAchievementTable()[ach_id]?.title;
    if (!completed || achievements.get(ach_id)?.completed || !title) return;
    Announce.say(fillPlaceholders(getMessage(MSG_COMPLETED), title), '#FFFFFF', BANNER);
    const player = getPlayer();
    if (player) showEffect(player, EffectIds.EF_ACH_COMPLETE);
}

export const AchievementHandlers = {
    init(): void {
        const { ZC } = PACKET;
        hookPackets([
            handle(ZC.ALL_ACH_LIST, (list) => achievements.learn(list)),
            handle(ZC.ACH_UPDATE, (update) => {
                update.ach_list.forEach(celebrateIfNew);
                achievements.learn(update);
            }),
            handle(ZC.REQ_ACH_REWARD_ACK, ({ failed, ach_id }) => {
                Achievement.settleClaim();
                if (!failed) achievements.markRewarded(ach_id);
            }),
        ]);
    },
};
