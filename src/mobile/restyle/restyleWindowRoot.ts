import inputStyles from '../../ui/boxes/InputBox/InputBox.phone.css?raw';
import popupStyles from '../../ui/boxes/WinPopup/WinPopup.phone.css?raw';
import switchStyles from '../../windows/items/SwitchEquip/SwitchEquip.phone.css?raw';
import mailStyles from '../../windows/mail/classicMail.phone.css?raw';
import wodexStyles from '../../windows/mail/Wodex/Wodex.phone.css?raw';
import letterStyles from '../../windows/mail/wodexLetter.phone.css?raw';
import worldMapStyles from '../../windows/navigation/WorldMap/WorldMap.phone.css?raw';
import questStyles from '../../windows/quests/Quest/Quest.phone.css?raw';
import bankStyles from '../../windows/shops/Bank/Bank.phone.css?raw';
import guildStyles from '../../windows/social/Guild/Guild.phone.css?raw';
import { hideRootScrollbars } from './hideRootScrollbars';
import { installReferenceLayer } from './installReferenceLayer';
import { restyleReferencePanel } from './restyleReferencePanel';
import thumbStyles from './thumbControls.css?raw';
import { addStyle, whenRendered } from './windowRoots';

const WORLD_MAP_STYLE = 'hvl-worldmap-style';
/** Of windows that keep their form, by name. */
const SHEETS = new Map([
    ['InputBox', inputStyles],
    ['WinMSG', popupStyles],
    ['WinPrompt', popupStyles],
    ['WinError', popupStyles],
    ['WinDeal', popupStyles],
    ['Bank', thumbStyles + bankStyles],
    ['Guild', thumbStyles + guildStyles],
    ['Quest', thumbStyles + questStyles],
    ['QuestV1', thumbStyles + questStyles],
    ['Mail', thumbStyles + mailStyles],
    ['ReadMail', thumbStyles + mailStyles],
    ['Wodex', thumbStyles + wodexStyles],
    ['ReadWodex', thumbStyles + letterStyles],
    ['WriteWodex', thumbStyles + letterStyles],
    ['SwitchEquip', switchStyles],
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

function addSheet(root: ShadowRoot): void {
    const sheet = SHEETS.get(root.host.id);
    if (sheet) whenRendered(root, '.ui-component-root > *', () => addStyle(root, sheet));
}

/** Fits a window to a phone without a change to its code. Gets every window's root while that is still empty. */
export function restyleWindowRoot(root: ShadowRoot): void {
    hideRootScrollbars(root);
    restyleReferencePanel(root);
    restyleWorldMap(root);
    addSheet(root);
}
