import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { after } from '../../../core/after';
import { NpcHandlers } from '../../../engine/handlers/npcs/NpcHandlers';
import { MapScene } from '../../../scene/MapScene';
import { NpcBox } from '../../../windows/npcs/NpcBox';
import { NpcMenu } from '../../../windows/npcs/NpcMenu';
import { DailyRewardTalk } from './DailyRewardTalk';
import { RewardOverlay } from './RewardOverlay';

function closeNpcWindows(npcId: number): void {
    if (NpcBox.ownerID !== npcId) return;
    for (const window of [NpcMenu, NpcBox]) if (window.isShown) window.hide();
}

/**
 * Handles the server's conversation about the daily reward. It ends with `openMobileRewards`; without that function, it
 * is shown under the server's calendar picture. Later calls return the result of the first one.
 */
export function installDailyRewardsDialog(openMobileRewards?: () => void): Pick<DailyRewardTalk, 'dismiss' | 'reset'> {
    if (NpcHandlers.interceptor instanceof DailyRewardTalk) return NpcHandlers.interceptor;
    const talk: DailyRewardTalk = new DailyRewardTalk({
        overlay: new RewardOverlay(() => talk.dismiss()),
        answer: NpcHandlers.answer,
        closeNpcWindows,
        after,
        openPanel: openMobileRewards,
    });
    NpcHandlers.interceptor = talk;
    NpcBox.onHidden(() => talk.onBoxRemoved());
    MobileUI.onHidden(() => talk.reset());
    // A warp within the map ends the conversation too, though the overlay stays on the page.
    MapScene.onEntering(() => talk.reset());
    return talk;
}
