/*
 * Connects the rewards to the rest of the mobile interface: the router of replies, the HUD's menus
 * and an event on the window. Opening the menu asks the server for the status; the reply goes
 * through the router to `Rewards`, whose status event then redraws the dots. The entries are
 * pushed into shared lists, so a second call would add them again.
 */
import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { listen } from '../../../core/listen';
import { Session } from '../../../core/state/Session';
import { Hud } from '../../hud/Hud';
import { HudServices } from '../../hud/HudServices';
import { installSheet } from '../../kit/installSheet';
import { ReplyRouter } from '../ReplyRouter';
import { isRewardWaiting } from './dailyCalendar';
import { openPower } from './openPower';
import { openRewardsPanel } from './openRewardsPanel';
import { Rewards } from './Rewards';
import styles from './rewards.css?raw';

declare global {
    interface WindowEventMap {
        /** The event that is sent when the server has offered the daily reward. */
        'hvl-open-daily-rewards': Event;
    }
}

/**
 * Marks both the Rewards entry and the button that opens the menu, so that the hint is visible
 * while the menu is closed. A status that is unknown removes the mark.
 */
function showRewardDots(): void {
    for (const button of Hud.element.querySelectorAll('#hvl-rewards-entry, #hvl-menu-toggle')) {
        button.classList.toggle('hvl-reward-available', isRewardWaiting(Rewards.status));
    }
}

/** Adds the buttons for Rewards and Power Up. Called once, before the HUD is built. */
export function installRewards(): void {
    ReplyRouter.consumers.rewards = Rewards;
    HudServices.menuEntries.push(
        { label: 'Rewards', icon: 'gift', id: 'hvl-rewards-entry', action: openRewardsPanel },
        { label: 'Guide', icon: 'guide', action: () => openPower() },
        { label: 'Cards', icon: 'card', action: () => openPower('cards') },
    );
    HudServices.progressionActions.push({ label: 'Power Up', icon: 'power', action: () => openPower() });
    HudServices.onMenuOpen.push(Rewards.requestStatus);
    MobileUI.onBuilt(() => installSheet(Hud.root, 'hvl-rewards-style', styles));
    // The dots are set here too, since the status may belong to another character by the time the
    // interface is shown.
    MobileUI.onShown(showRewardDots);
    Rewards.onStatus(showRewardDots);
    // The event is dropped, not kept for later, when no game is being played or the HUD is
    // blocked.
    listen(window, 'hvl-open-daily-rewards', () => Session.Playing && !Hud.blocked() && openRewardsPanel());
}
