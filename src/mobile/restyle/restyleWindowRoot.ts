import { hideRootScrollbars } from './hideRootScrollbars';
import { installReferenceLayer } from './installReferenceLayer';
import { restyleReferencePanel } from './restyleReferencePanel';
import { addStyle, whenRendered } from './windowRoots';
import worldMapStyles from './worldMap.css?raw';

const WORLD_MAP_STYLE = 'hvl-worldmap-style';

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

/** Fits a window to a phone without a change to its code. Gets every window's root while that is still empty. */
export function restyleWindowRoot(root: ShadowRoot): void {
    hideRootScrollbars(root);
    restyleReferencePanel(root);
    restyleWorldMap(root);
}
