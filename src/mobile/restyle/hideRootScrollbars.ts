import { listen } from '../../core/listen';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import fallbackStyles from './fallbackWindow.css?raw';
import { addStyle } from './windowRoots';

const FALLBACK_WINDOW = /^(InventoryV|EquipmentV|SkillListV|PartyFriendsV|StatusV)|^(SkillList|Guild)$/;
const MARGIN_PX = 12;
const SLACK_PX = 0.5;

const SCROLLBAR_RULES = `
* { scrollbar-width: none !important; }
::-webkit-scrollbar, .wo-custom-scrollbar { display: none !important; pointer-events: none !important; }
.hvl-swipe-surface { overscroll-behavior: contain; -webkit-touch-callout: none; cursor: default; }`;

const treatedRoots = new WeakSet<Node>();

function moveIntoView(host: HTMLElement, root: ShadowRoot): void {
    // A panel stands where its stylesheet says; the place in its style is the one that the window remembers.
    if (host.matches('[data-hvl-reference-panel], [data-hvl-inventory]')) return;
    const container = [...root.children].find((child) => !(child instanceof HTMLStyleElement));
    const box = container?.getBoundingClientRect();
    if (!box?.width || !box.height) return;
    const room = { left: innerWidth - box.width, top: innerHeight - box.height };
    for (const side of ['left', 'top'] as const) {
        const margin = Math.max(Math.min(MARGIN_PX, room[side] / 2), 0);
        const shift = Math.max(margin, Math.min(box[side], room[side] - margin)) - box[side];
        const place = Number.parseFloat(getComputedStyle(host)[side]) || 0;
        if (Math.abs(shift) > SLACK_PX) host.style[side] = `${place + shift}px`;
    }
}

/** Keeps a list window that stays in its ordinary form inside the screen. */
function keepFallbackWindowInView(root: ShadowRoot): void {
    const host = root.host as HTMLElement;
    if (!FALLBACK_WINDOW.test(host.id)) return;
    addStyle(root, fallbackStyles);
    const checkSoon = oncePerFrame(() => moveIntoView(host, root));
    new ResizeObserver(checkSoon).observe(host);
    new MutationObserver(checkSoon).observe(host, { attributeFilter: ['style', 'hidden'] });
    listen(window, 'resize', checkSoon);
}

/** Takes the scroll bars out of a window, or out of the page for any other root. */
export function hideRootScrollbars(root: Node): void {
    const parent = root instanceof ShadowRoot ? root : document.head;
    if (treatedRoots.has(parent)) return;
    treatedRoots.add(parent);
    addStyle(parent, SCROLLBAR_RULES);
    if (root instanceof ShadowRoot) keepFallbackWindowInView(root);
}
