import { JoystickUI } from '../../controls/gamepad/JoystickUI/JoystickUI';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { after } from '../../core/after';
import { hasFeature, withFeature } from '../../core/state/features';
import { readWOConfig } from '../../core/state/readWOConfig';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { DBManager } from '../../db/DBManager';
import { getPlayer } from '../../entities/getPlayer';
import { mapState } from '../../renderer/map/mapState';
import type { Frame } from '../../ui/kit/Frame';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { openWithMap } from '../../ui/window/layers';
import { UIManager } from '../../ui/window/UIManager';
import { UIVersionSelector } from '../../ui/window/UIVersionSelector';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { Emoticons } from '../../windows/chat/Emoticons/Emoticons';
import { ShortCuts } from '../../windows/chat/ShortCuts/ShortCuts';
import { WhisperBox } from '../../windows/chat/WhisperBox/WhisperBox';
import { CashShopIcon } from '../../windows/events/CashShopIcon';
import { CaptchaAnswer } from '../../windows/events/captcha/CaptchaAnswer';
import { PCGoldTimer } from '../../windows/events/PCGoldTimer/PCGoldTimer';
import { Roulette } from '../../windows/events/Roulette/Roulette';
import { RouletteIcon } from '../../windows/events/Roulette/RouletteIcon';
import { CartItems } from '../../windows/items/CartItems/CartItems';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { WodexIcon } from '../../windows/mail/WodexIcon';
import { MapName } from '../../windows/navigation/MapName/MapName';
import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { WorldMap } from '../../windows/navigation/WorldMap/WorldMap';
import { Escape } from '../../windows/options/Escape/Escape';
import { FPS } from '../../windows/options/FPS/FPS';
import { Achievement } from '../../windows/quests/Achievement/Achievement';
import { Quest } from '../../windows/quests/Quest/Quest';
import { VendingReport } from '../../windows/shops/VendingReport/VendingReport';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { SkillList } from '../../windows/skills/SkillList/SkillList';
import { ChatRoomCreate } from '../../windows/social/ChatRoomCreate/ChatRoomCreate';
import { Clan } from '../../windows/social/Clan/Clan';
import { Guild } from '../../windows/social/Guild/Guild';
import { PartyFriends } from '../../windows/social/PartyFriends/PartyFriends';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import { chooseBasicInfo } from '../../windows/status/BasicInfo/chooseBasicInfo';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { startDatabase } from '../startDatabase';
import { sendTalk } from './sendTalk';

/** Pause between two windows that are built ahead, in which the page can draw a frame and handle presses. */
const PAUSE_MS = 30;

/** The roulette is there unless the page's own configuration leaves it out. */
const hasRoulette = () => hasFeature('roulette') && readWOConfig().enableRoulette !== false;

/** Windows that are always on a map's screen, from back to front. All others are built when they are opened. */
const listStanding = (): readonly Pick<GUIComponent, 'prepare' | 'append'>[] => [
    MiniMap,
    ...withFeature('mapName', MapName),
    ChatBox,
    BasicInfo,
    // The menu reacts to the Escape key even while it is hidden.
    Escape,
    StatusIcons,
    ShortCut,
    MobileUI,
    JoystickUI,
    ...withFeature('cashShop', CashShopIcon),
    ...(hasRoulette() ? [RouletteIcon] : []),
    ...(Session.PCGoldTimer ? [PCGoldTimer] : []),
    ...(Session.hasMail ? [WodexIcon] : []),
    ...(CaptchaAnswer.isAsked ? [CaptchaAnswer] : []),
];

/** Windows that open again on the next map if the player has left them open. */
const listReopened = (): readonly { readonly frame: Frame; append(): void }[] => [
    Inventory,
    CartItems,
    Equipment,
    ShortCuts,
    ChatRoomCreate,
    Emoticons,
    SkillList,
    FPS,
    PartyFriends,
    Guild,
    Clan,
    WorldMap,
    Navigation,
    Roulette,
    Achievement,
    WinStats,
    Quest,
];

function setCallbacks(): void {
    ChatBox.onRequestTalk = sendTalk;
    WhisperBox.onRequestTalk = sendTalk;
}

/** The windows of a stay on a map server. */
export const mapWindows = {
    chooseLayouts(): void {
        // The layout of the basic info is chosen again on arrival on the map, but needed before, because parameters may
        // arrive earlier.
        chooseBasicInfo(getPlayer());
        UIVersionSelector.selectAll();
    },

    /**
     * Loads the tables and then builds the map's windows one by one, while the player logs in or chooses a character.
     */
    prepareAhead(): void {
        startDatabase();
        let waiting: ReturnType<typeof listStanding> | undefined;
        const buildNext = () => {
            if (Session.Playing) return;
            // The windows show content from the tables, so they are built only after these have loaded.
            if (DBManager.isLoaded) {
                if (!waiting) mapWindows.chooseLayouts();
                const [next, ...others] = waiting ?? listStanding();
                next.prepare();
                waiting = others;
            }
            if (waiting?.length !== 0) after(PAUSE_MS, spans.account.bind(buildNext));
        };
        buildNext();
    },

    start(): void {
        // The phone's HUD is built now. It saves whispers only from then on, and the first may arrive before the map is
        // visible.
        MobileUI.prepare();
        if (hasFeature('whisperWindows')) WhisperBox.init();
        setCallbacks();
    },

    append(): void {
        openWithMap(() => {
            MiniMap.setMap(mapState.currentMap);
            if (hasFeature('mapName')) MapName.setMap(mapState.currentMap);
            for (const window of listStanding()) window.append();
            Quest.showTracker();
            PartyFriends.bringFrames();
            for (const window of listReopened()) if (window.frame.wasLeftOpen) window.append();
            VendingReport.bringLeftSales();
        });
        UIManager.resumeTyping();
    },
};
