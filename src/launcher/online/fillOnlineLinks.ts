import { GameEngine } from '../../engine/GameEngine';
import { GuildEngine } from '../../engine/handlers/social/GuildEngine';
import { EntityLinks } from '../../entities/EntityLinks';
import { restyleWindowRoot } from '../../mobile/restyle/restyleWindowRoot';
import { enableSwipeScroll, installPanelSwipes } from '../../mobile/restyle/swipeScroll';
import { watchRecording } from '../../replay/watchRecording';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { WinLogin } from '../../windows/login/WinLogin/WinLogin';

/** Joins the lower floors with what only the online game has. The links of every way in are in `startWindows`. */
export function fillOnlineLinks(): void {
    WindowLinks.gameEngine = GameEngine;
    EntityLinks.guildEngine = GuildEngine;
    WindowLinks.phoneLayer = { restyleWindowRoot, applyTouchScroll: enableSwipeScroll };
    installPanelSwipes();
    WinLogin.onReplayChosen = watchRecording;
}
