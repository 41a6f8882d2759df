import { createElement } from '../../ui/kit/createElement';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { addStyle } from './addStyle';
import { installReferenceLayer } from './installReferenceLayer';
import panelStyles from './panel.css?raw';

const GOLD = '#f0cd7a';

function addBadge(titleBar: Element, picture: string): void {
    const src = `data:image/svg+xml,${encodeURIComponent(picture.replace('currentColor', GOLD))}`;
    const badge = createElement('span', 'hvl-reference-badge', createElement('img', { attributes: { src } }));
    titleBar.prepend(badge);
}

/**
 * Keeps a panel unfolded. It has no fold button, so a window that was left folded on the desktop could never be
 * unfolded.
 */
function keepUnfolded(host: Element): void {
    new MutationObserver(() => host.removeAttribute('data-folded')).observe(host, { attributeFilter: ['data-folded'] });
}

/** Makes a window a panel that nearly fills the screen. */
export function restyleReferencePanel(root: ShadowRoot, window: GUIComponent): void {
    const { host } = root;
    const { badge, isNavy = false, sheet = '' } = window.phoneLook;
    host.toggleAttribute('data-hvl-reference-panel', true);
    host.toggleAttribute('data-hvl-navy-panel', isNavy);
    installReferenceLayer();
    keepUnfolded(host);
    window.onBuilt(() => {
        addStyle(root, panelStyles + sheet).dataset.hvlReferenceStyle = '';
        const titleBar = root.querySelector('.titlebar');
        if (titleBar && badge) addBadge(titleBar, badge);
    });
}
