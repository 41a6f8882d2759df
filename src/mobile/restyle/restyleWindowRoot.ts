import menuStyles from '../../ui/boxes/ContextMenu/ContextMenu.phone.css?raw';
import inputStyles from '../../ui/boxes/InputBox/InputBox.phone.css?raw';
import popupStyles from '../../ui/boxes/WinPopup/WinPopup.phone.css?raw';
import shortCutsStyles from '../../windows/chat/ShortCuts/ShortCuts.phone.css?raw';
import companionStyles from '../../windows/companions/companions.phone.css?raw';
import choiceStyles from '../../windows/crafting/choices/ChoiceWindow.phone.css?raw';
import enchantStyles from '../../windows/crafting/Enchant/Enchant.phone.css?raw';
import gradeStyles from '../../windows/crafting/EnchantGrade/EnchantGrade.phone.css?raw';
import exchangeStyles from '../../windows/crafting/exchange/ExchangeWindow.phone.css?raw';
import refineStyles from '../../windows/crafting/Refine/Refine.phone.css?raw';
import recipeStyles from '../../windows/crafting/recipeFrame.phone.css?raw';
import captchaStyles from '../../windows/events/captcha/captcha.phone.css?raw';
import storageStyles from '../../windows/items/Storage/Storage.phone.css?raw';
import storageFilterStyles from '../../windows/items/Storage/StorageFilter.phone.css?raw';
import switchStyles from '../../windows/items/SwitchEquip/SwitchEquip.phone.css?raw';
import mailStyles from '../../windows/mail/classicMail.phone.css?raw';
import wodexStyles from '../../windows/mail/Wodex/Wodex.phone.css?raw';
import letterStyles from '../../windows/mail/wodexLetter.phone.css?raw';
import worldMapStyles from '../../windows/navigation/WorldMap/WorldMap.phone.css?raw';
import keyStyles from '../../windows/options/ShortCutOption/ShortCutOption.phone.css?raw';
import questStyles from '../../windows/quests/Quest/Quest.phone.css?raw';
import reputationStyles from '../../windows/quests/Reputation/Reputation.phone.css?raw';
import bankStyles from '../../windows/shops/Bank/Bank.phone.css?raw';
import cashShopStyles from '../../windows/shops/CashShop/CashShop.phone.css?raw';
import shopStyles from '../../windows/shops/shop.phone.css?raw';
import roomStyles from '../../windows/social/ChatRoomCreate/ChatRoomCreate.phone.css?raw';
import guildStyles from '../../windows/social/Guild/Guild.phone.css?raw';
import { hideRootScrollbars } from './hideRootScrollbars';
import { installReferenceLayer } from './installReferenceLayer';
import { restyleReferencePanel } from './restyleReferencePanel';
import thumbStyles from './thumbControls.css?raw';
import { addStyle, whenRendered } from './windowRoots';

const WORLD_MAP_STYLE = 'hvl-worldmap-style';
/** Of windows that keep their form and get controls for a thumb, by name. */
const THUMB_SHEETS = {
    Bank: bankStyles,
    Guild: guildStyles,
    Quest: questStyles,
    QuestV1: questStyles,
    Mail: mailStyles,
    ReadMail: mailStyles,
    Wodex: wodexStyles,
    ReadWodex: letterStyles,
    WriteWodex: letterStyles,
    Storage: storageStyles,
    StorageFilter: storageFilterStyles,
    CashShop: cashShopStyles,
    NpcStore: shopStyles,
    Vending: shopStyles,
    VendingReport: '',
    VendingShop: '',
    Reputation: reputationStyles,
    Enchant: enchantStyles,
    LaphineSys: recipeStyles,
    LaphineUpg: recipeStyles,
    ItemReform: recipeStyles,
    ConvertItems: exchangeStyles,
    ItemListWindowSelection: exchangeStyles,
    Refine: refineStyles,
    ChatRoomCreate: roomStyles,
    CaptchaAnswer: captchaStyles,
    CaptchaPreview: captchaStyles,
    CaptchaSelector: captchaStyles,
    CaptchaUpload: captchaStyles,
    ShortCuts: shortCutsStyles,
    ShortCutOption: keyStyles,
    ItemSelection: choiceStyles,
    MakeArrowSelection: choiceStyles,
    MakeItemSelection: choiceStyles,
    RefineWeaponSelection: choiceStyles,
    PetInformations: companionStyles,
    HomunInformations: companionStyles,
    MercenaryInformations: companionStyles,
};

/** Of all windows that keep their form. Those that are told apart by a number at its end share one. */
const SHEETS = new Map([
    ['ContextMenu', menuStyles],
    ['InputBox', inputStyles],
    ['WinMSG', popupStyles],
    ['WinPrompt', popupStyles],
    ['WinError', popupStyles],
    ['WinDeal', popupStyles],
    ['EnchantGrade', gradeStyles],
    ['SwitchEquip', switchStyles],
    ...Object.entries(THUMB_SHEETS).map(([name, sheet]) => [name, thumbStyles + sheet] as const),
]);

/** Lets the world map cover the screen, with a close button that a finger finds. */
function restyleWorldMap(root: ShadowRoot): void {
    if (root.host.id !== 'WorldMap') return;
    root.host.toggleAttribute('data-hvl-worldmap', true);
    installReferenceLayer();
    whenRendered(root, '.titlebar .close', (close) => {
        if (root.getElementById(WORLD_MAP_STYLE)) return;
        close.textContent = 'Close ×';
        close.ariaLabel = close.title = 'Close world map';
        addStyle(root, worldMapStyles).id = WORLD_MAP_STYLE;
    });
}

/** Adopted sheets stand above the window's own, which are still to come, and hold when it first measures itself. */
function adoptSheet(root: ShadowRoot): void {
    const text = SHEETS.get(root.host.id.replace(/_\d+$/, ''));
    if (!text) return;
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(text);
    root.adoptedStyleSheets.push(sheet);
}

/** Fits a window to a phone without a change to its code. Gets every window's root while that is still empty. */
export function restyleWindowRoot(root: ShadowRoot): void {
    hideRootScrollbars(root);
    restyleReferencePanel(root);
    restyleWorldMap(root);
    adoptSheet(root);
}
