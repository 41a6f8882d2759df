import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { clock } from '../../core/clock';
import { spans } from '../../core/state/spans';
import { setMobileShopController } from '../../engine/handlers/shops/CashShopHandlers';
import { chatLog } from '../../player/chat/chatLog';
import { ChatType } from '../../player/chat/lineKinds';
import { ServiceLines } from '../../player/chat/ServiceLines';
import { Hud } from '../hud/Hud';
import { HudServices } from '../hud/HudServices';
import { everyWhileVisible } from '../kit/everyWhileVisible';
import { getSessionIdentity } from '../kit/sayCommand';
import { createAutoBattleHud } from './autoBattle/createAutoBattleHud';
import { createHandshake } from './createHandshake';
import { ReplyRouter } from './ReplyRouter';
import { installRewards } from './rewards/installRewards';
import { ServiceSettings } from './ServiceSettings';
import { openItemShop } from './shop/openItemShop';
import { createStaminaEntry } from './stamina/createStaminaEntry';
import { StaminaTracker } from './stamina/StaminaTracker';
import { TokenServices } from './TokenServices';
import { installVoiceChat } from './voice/installVoiceChat';

/**
 * The handshake runs this often, also in the character select. So it notices that the player has left the map, and
 * greets the server again even if the same character returns.
 */
const TICK_MS = 1000;

function installHandshake(): void {
    const tick = createHandshake({
        command: (text) => MobileUI.isShown && Hud.command(text),
        identity: getSessionIdentity,
        buildWord: () => ServiceSettings.hudBuildWord,
        now: () => clock.now(),
    });
    everyWhileVisible(TICK_MS, tick);
}

function installTokenServices(): void {
    const { shop, vipPurchase, pass, battlePass } = TokenServices;
    const openPass = () => battlePass.open({ onBack: HudServices.openGameMenu });
    setMobileShopController(shop);
    Object.assign(ReplyRouter.consumers, { vipPurchase, shop, battlePass: pass });
    HudServices.menuEntries.push(
        { label: 'VIP', title: 'VIP & Monthly Battle Pass', icon: 'vip', action: openPass },
        { label: 'Item Shop', icon: 'shop', action: () => openItemShop() },
    );
    spans.stay.onEnd(() => {
        shop.checkIdentity();
        vipPurchase.checkIdentity();
    });
}

function installStamina(): void {
    const stamina = new StaminaTracker({
        command: Hud.command,
        identity: getSessionIdentity,
        onMessage: (text) => chatLog.add(text, ChatType.INFO),
    });
    ReplyRouter.consumers.stamina = stamina;
    HudServices.progressionActions.push(createStaminaEntry(stamina));
    spans.stay.onEnd(() => stamina.checkIdentity());
}

interface OnlineServiceLinks {
    /** Calls a function when the server has stopped fighting for the player without a reply in the chat. */
    onAutomationStopped(listener: () => void): void;
}

/** Connects the online services with the chat and the HUD. Called once, before the HUD is built. */
export function installOnlineServices({ onAutomationStopped }: OnlineServiceLinks): void {
    ServiceLines.add(ReplyRouter.consume);
    installHandshake();
    installTokenServices();
    installRewards();
    installStamina();
    const autoBattle = createAutoBattleHud();
    ReplyRouter.consumers.autoBattle = autoBattle;
    onAutomationStopped(autoBattle.noteStopped);
    installVoiceChat();
}
