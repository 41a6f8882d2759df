import { GameEngine } from '../../engine/GameEngine';
import { restyleWindowRoot } from '../../mobile/restyle/restyleWindowRoot';
import { enableSwipeScroll, installPanelSwipes } from '../../mobile/restyle/swipeScroll';
import { watchRecording } from '../../replay/watchRecording';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { WinLogin } from '../../windows/login/WinLogin/WinLogin';

/**
 * Sets functions that other modules call but must not import, and that exist only in the online game. `startWindows`
 * sets those that the offline start needs too.
 */
export function fillOnlineLinks(): void {
    WindowLinks.gameEngine = GameEngine;
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
    installPanelSwipes();
    WinLogin.onReplayChosen = watchRecording;
}
