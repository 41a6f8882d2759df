// While the game draws its own pointer, the system's is hidden. Each window has its own style for this. A single rule
// that checks a custom property of the page (`@container style()`) makes web views 111 to 115 crash.

const RULE = '* { cursor: none !important; }';

let watch: MutationObserver | undefined;
let media = 'not all';
const shownStyles = new Set<HTMLStyleElement>();

function syncNoCursorMedia(): void {
    const current = document.body.classList.contains('custom-cursor') ? 'all' : 'not all';
    if (current === media) return;
    media = current;
    for (const style of shownStyles) style.media = media;
}

/** Creates the style that hides the system's pointer in a new window. */
export function createNoCursorStyle(): HTMLStyleElement {
    if (!watch) {
        syncNoCursorMedia();
        watch = new MutationObserver(syncNoCursorMedia);
        watch.observe(document.body, { attributes: true, attributeFilter: ['class'] });
    }
    const style = document.createElement('style');
    style.dataset.noCursor = '';
    style.textContent = RULE;
    showNoCursorStyle(style);
    return style;
}

/**
 * Puts a window's style to use while the window is in the page. From then on it hides the system's pointer whenever the
 * game draws a pointer of its own.
 */
export function showNoCursorStyle(style: HTMLStyleElement | undefined): void {
    if (!style) return;
    style.media = media;
    shownStyles.add(style);
}

export function hideNoCursorStyle(style: HTMLStyleElement | undefined): void {
    if (style) shownStyles.delete(style);
}
