import { addStyle } from './addStyle';

const SCROLLBAR_RULES = `
* { scrollbar-width: none !important; }
::-webkit-scrollbar, .wo-custom-scrollbar { display: none !important; pointer-events: none !important; }
.hvl-swipe-surface { overscroll-behavior: contain; -webkit-touch-callout: none; cursor: default; }`;

const treatedRoots = new WeakSet<Node>();

/** Hides the scroll bars of a window. For an element that is in no window, it hides those of the page. */
export function hideRootScrollbars(root: Node): void {
    const parent = root instanceof ShadowRoot ? root : document.head;
    if (treatedRoots.has(parent)) return;
    treatedRoots.add(parent);
    addStyle(parent, SCROLLBAR_RULES);
}
