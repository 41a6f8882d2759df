import { listen } from '../../core/listen';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { UIManager } from '../../ui/window/UIManager';
import { coverLeftPlace } from '../../ui/window/unseenClosing';
import { addStyle } from './addStyle';

declare global {
    interface WindowEventMap {
        /** The event that closes all open panels. */
        'hvl-close-reference-panels': Event;
    }
}

const WORLD_MAP = '[data-hvl-worldmap]';
/** A panel with `data-small` is at present a small part of the HUD. */
const PANELS = `[data-hvl-reference-panel]:not([data-small]), [data-hvl-inventory], ${WORLD_MAP}`;
/** Windows into which items are dragged from the inventory. */
const TAKERS = '[data-hvl-takes-items]';
const SHOWING = ['style', 'hidden', 'data-small'];
/** How far the inventory's badge juts out on its left side. */
export const BADGE_PX = 8;
/** Marks a window that takes items and has no room in its own place beside the inventory. */
const MOVES_ASIDE = 'data-hvl-moves-aside';

const RULES = `
body.hvl-worldmap-open > :is(#MobileUI, #hvl-bottom-experience) { visibility: hidden !important; }`;

let watch: MutationObserver | undefined;

/** Whether a window that takes items would lie on the inventory if it stayed where it is. */
function lacksRoom(taker: HTMLElement, inventory: HTMLElement): boolean {
    taker.toggleAttribute(MOVES_ASIDE, false);
    return taker.getBoundingClientRect().right > inventory.getBoundingClientRect().left - BADGE_PX;
}

const findPanels = () => [...document.querySelectorAll<HTMLElement>(PANELS)];
const isVisible = (host: HTMLElement) => !host.hidden && host.offsetWidth > 0;

function markBody(): void {
    const panels = findPanels();
    const takers = [...document.querySelectorAll<HTMLElement>(`body > ${TAKERS}`)];
    // Each window is watched by itself. An observer of the whole page would also run whenever a name or a life bar
    // moves, in every frame.
    for (const host of [...panels, ...takers]) watch?.observe(host, { attributeFilter: SHOWING });
    const visible = panels.filter(isVisible);
    const inventory = visible.find((host) => host.matches('[data-hvl-inventory]'));
    const inventoryPlace = inventory?.getBoundingClientRect();
    const { classList } = document.body;
    const wasShared = classList.contains('hvl-inventory-shared');
    const isShared = classList.toggle('hvl-inventory-shared', inventory !== undefined && takers.some(isVisible));
    for (const taker of takers)
        taker.toggleAttribute(MOVES_ASIDE, inventory !== undefined && lacksRoom(taker, inventory));
    // Until now, the style sheet has placed these windows. The screen may have no room for them in their own places.
    if (wasShared && !isShared) {
        if (inventoryPlace) coverLeftPlace(inventoryPlace);
        for (const window of UIManager.components.values())
            if (window.isShown && window.phoneLook.takesItems) window._fixPositionOverflow();
    }
    classList.toggle('hvl-reference-panel-open', visible.length > 0);
    classList.toggle(
        'hvl-worldmap-open',
        visible.some((host) => host.matches(WORLD_MAP)),
    );
}

const markBodySoon = oncePerFrame(markBody);

function closePanels(): void {
    for (const host of findPanels()) {
        if (getComputedStyle(host).display === 'none') continue;
        host.shadowRoot?.querySelector<HTMLElement>('.titlebar :is(.close, .btn_x)')?.click();
    }
    markBodySoon();
}

/**
 * Marks on the body which panels are open, for the style sheets. Must be called after a window was marked as a panel.
 */
export function installReferenceLayer(): void {
    markBodySoon();
    if (watch) return;
    document.documentElement.dataset.hvlReferenceLayer = '1';
    addStyle(document.head, RULES);
    watch = new MutationObserver(markBodySoon);
    watch.observe(document.body, { childList: true, attributeFilter: SHOWING });
    listen(window, 'resize', markBodySoon);
    listen(window, 'hvl-close-reference-panels', closePanels);
}
