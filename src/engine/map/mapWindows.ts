import { JoystickUI } from '../../controls/gamepad/JoystickUI/JoystickUI';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { hasFeature, withFeature } from '../../core/state/features';
import { Session } from '../../core/state/Session';
import { getPlayer } from '../../entities/getPlayer';
import { mapState } from '../../renderer/map/mapState';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { openBeneath } from '../../ui/window/layers';
import { UIVersionSelector } from '../../ui/window/UIVersionSelector';
import { ChatBox } from '../../windows/chat/ChatBox/ChatBox';
import { ChatBoxSettings } from '../../windows/chat/ChatBoxSettings/ChatBoxSettings';
import { Emoticons } from '../../windows/chat/Emoticons/Emoticons';
import { ShortCuts } from '../../windows/chat/ShortCuts/ShortCuts';
import { WhisperBox } from '../../windows/chat/WhisperBox/WhisperBox';
import { LaphineSys } from '../../windows/crafting/boxes/LaphineSys';
import { LaphineUpg } from '../../windows/crafting/boxes/LaphineUpg';
import { ItemReform } from '../../windows/crafting/ItemReform/ItemReform';
import { Refine } from '../../windows/crafting/Refine/Refine';
import { CashShopIcon } from '../../windows/events/CashShopIcon';
import { CaptchaAnswer } from '../../windows/events/captcha/CaptchaAnswer';
import { CaptchaPreview } from '../../windows/events/captcha/CaptchaPreview';
import { CaptchaSelector } from '../../windows/events/captcha/CaptchaSelector';
import { CaptchaUpload } from '../../windows/events/captcha/CaptchaUpload';
import { CartDecoration } from '../../windows/events/carts/CartDecoration';
import { ChangeCart } from '../../windows/events/carts/ChangeCart';
import { PCGoldTimer } from '../../windows/events/PCGoldTimer/PCGoldTimer';
import { PvPCount } from '../../windows/events/pvp/PvPCount';
import { PvPTimer } from '../../windows/events/pvp/PvPTimer';
import { Roulette } from '../../windows/events/Roulette/Roulette';
import { CartItems } from '../../windows/items/CartItems/CartItems';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { SwitchEquip } from '../../windows/items/SwitchEquip/SwitchEquip';
import { Wodex } from '../../windows/mail/Wodex/Wodex';
import { WodexIcon } from '../../windows/mail/WodexIcon';
import { MapName } from '../../windows/navigation/MapName/MapName';
import { MiniMap } from '../../windows/navigation/MiniMap/MiniMap';
import { Navigation } from '../../windows/navigation/Navigation/Navigation';
import { WorldMap } from '../../windows/navigation/WorldMap/WorldMap';
import { Escape } from '../../windows/options/Escape/Escape';
import { FPS } from '../../windows/options/FPS/FPS';
import { Achievement } from '../../windows/quests/Achievement/Achievement';
import { CheckAttendance } from '../../windows/quests/CheckAttendance/CheckAttendance';
import { Quest } from '../../windows/quests/Quest/Quest';
import { Reputation } from '../../windows/quests/Reputation/Reputation';
import { Bank } from '../../windows/shops/Bank/Bank';
import { CashShop } from '../../windows/shops/CashShop/CashShop';
import { Vending } from '../../windows/shops/Vending/Vending';
import { VendingReport } from '../../windows/shops/VendingReport/VendingReport';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { SkillListHOM, SkillListMER } from '../../windows/skills/SkillList/CompanionSkillLists';
import { SkillList } from '../../windows/skills/SkillList/SkillList';
import { ChatRoomCreate } from '../../windows/social/ChatRoomCreate/ChatRoomCreate';
import { Clan } from '../../windows/social/Clan/Clan';
import { Guild } from '../../windows/social/Guild/Guild';
import { PartyFriends } from '../../windows/social/PartyFriends/PartyFriends';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';
import { chooseBasicInfo } from '../../windows/status/BasicInfo/chooseBasicInfo';
import { StatusIcons } from '../../windows/status/StatusIcons/StatusIcons';
import { WinStats } from '../../windows/status/WinStats/WinStats';
import { leaveMap } from './leaveMap';
import { sendTalk } from './sendTalk';

type Window = Pick<GUIComponent, 'prepare' | 'append' | '__loaded'>;

/** Built at the entry to a server, so that packets can fill them while the map loads. */
const listPrepared = (): readonly Window[] => [
    Escape,
    PvPTimer,
    PvPCount,
    Inventory,
    CartItems,
    Vending,
    ChangeCart,
    Equipment,
    ShortCuts,
    ShortCut,
    ChatRoomCreate,
    Emoticons,
    FPS,
    PartyFriends,
    StatusIcons,
    ChatBox,
    ChatBoxSettings,
    Guild,
    WorldMap,
    SkillListHOM,
    SkillListMER,
    Wodex,
    WodexIcon,
    Roulette,
    PCGoldTimer,
    Navigation,
    CaptchaUpload,
    CaptchaSelector,
    CaptchaAnswer,
    CaptchaPreview,
    Clan,
    ...withFeature('mapName', MapName),
    ...withFeature<Window>('cashShop', CashShopIcon, CashShop),
    ...withFeature('bank', Bank),
    ...withFeature('vendingReport', VendingReport),
    ...withFeature('synthesis', LaphineSys),
    ...withFeature('upgrade', LaphineUpg),
    ...withFeature('refine', Refine),
    ...withFeature('equipmentSwitch', SwitchEquip),
    ...withFeature('attendance', CheckAttendance),
    ...withFeature('reform', ItemReform),
    ...withFeature('reputation', Reputation),
    ...withFeature('achievements', Achievement),
];

/** Built whenever the layouts have been chosen. */
const listPreparedLayouts = (): readonly Window[] => [MiniMap, SkillList, Equipment, Quest, WinStats];

/** Put into the page on every map, from the back to the front; each knows from its preferences whether it shows. */
const listAppended = (): readonly Window[] => [
    ChatBox,
    ChatBoxSettings,
    BasicInfo,
    Escape,
    Inventory,
    CartItems,
    Vending,
    ChangeCart,
    CartDecoration,
    Equipment,
    ShortCuts,
    StatusIcons,
    ShortCut,
    ChatRoomCreate,
    Emoticons,
    SkillList,
    FPS,
    PartyFriends,
    Guild,
    WorldMap,
    SkillListHOM,
    SkillListMER,
    MobileUI,
    JoystickUI,
    Navigation,
    Roulette,
    ...withFeature('achievements', Achievement),
    ...(Session.PCGoldTimer ? [PCGoldTimer] : []),
    WinStats,
    Quest,
    ...withFeature('cashShop', CashShopIcon),
    ...withFeature('attendance', CheckAttendance),
    ...(CaptchaAnswer.isAsked ? [CaptchaAnswer] : []),
];

function setCallbacks(): void {
    Escape.onExitRequest = leaveMap.requestQuit;
    Escape.onCharSelectionRequest = leaveMap.requestCharacterSelect;
    Escape.onReturnSavePointRequest = leaveMap.requestSavePoint;
    Escape.onResurectionRequest = leaveMap.requestResurrection;
    ChatBox.onRequestTalk = sendTalk;
    WhisperBox.onRequestTalk = sendTalk;
}

/** The windows of a stay on a map server. */
export const mapWindows = {
    chooseLayouts(): void {
        // Chosen again on arrival; parameters may come before that.
        chooseBasicInfo(getPlayer());
        UIVersionSelector.selectAll();
    },

    prepare(): void {
        for (const window of listPrepared()) window.prepare();
        if (hasFeature('whisperWindows')) WhisperBox.init();
        setCallbacks();
    },

    prepareLayouts(): void {
        PartyFriends.selectUIVersion();
        for (const window of listPreparedLayouts()) window.prepare();
    },

    append(): void {
        openBeneath(() => {
            MiniMap.append();
            MiniMap.setMap(mapState.currentMap);
            if (hasFeature('mapName')) {
                MapName.setMap(mapState.currentMap);
                MapName.append();
            }
            for (const window of listAppended()) window.append();
        });
    },
};
