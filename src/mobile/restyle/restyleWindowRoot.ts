import switchStyles from '../../windows/items/SwitchEquip/SwitchEquip.phone.css?raw';
import worldMapStyles from '../../windows/navigation/WorldMap/WorldMap.phone.css?raw';
import guildStyles from '../../windows/social/Guild/Guild.phone.css?raw';
import { hideRootScrollbars } from './hideRootScrollbars';
import { installReferenceLayer } from './installReferenceLayer';
import { restyleReferencePanel } from './restyleReferencePanel';
import { addStyle, whenRendered } from './windowRoots';

const WORLD_MAP_STYLE = 'hvl-worldmap-style';
/** Of windows that keep their form, by name. */
const SHEETS = new Map([
    ['Guild', guildStyles],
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
