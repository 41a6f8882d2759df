// Some browsers can't check the value of a custom property. There, each window gets its own style that hides the
// system's pointer.

const PROBE_COLOUR = 'rgb(1, 2, 3)';
const RULE = '* { cursor: none !important; }';

let isNeeded: boolean | undefined;
let media = 'not all';
const shownStyles = new Set<HTMLStyleElement>();

function supportsStyleQueries(): boolean {
    const probe = document.createElement('div');
    probe.innerHTML = `<style>@container style(--wo-probe: 1) { .wo-probe { color: ${PROBE_COLOUR}; } }</style>
        <div class="wo-probe"></div>`;
    probe.style.setProperty('--wo-probe', '1');
    document.body.append(probe);
    const isSupported = getComputedStyle(probe.querySelector('.wo-probe')!).color === PROBE_COLOUR;
    probe.remove();
    return isSupported;
}

function syncNoCursorMedia(): void {
    const current = document.body.classList.contains('custom-cursor') ? 'all' : 'not all';
    if (current === media) return;
    media = current;
    for (const style of shownStyles) style.media = media;
}

function decide(): boolean {
    if (supportsStyleQueries()) return false;
    syncNoCursorMedia();
    const watch = new MutationObserver(syncNoCursorMedia);
    watch.observe(document.body, { attributes: true, attributeFilter: ['class'] });
    return true;
}

/** Creates the style that hides the system's pointer in a new window. Undefined in browsers that don't need it. */
export function createNoCursorStyle(): HTMLStyleElement | undefined {
    isNeeded ??= decide();
    if (!isNeeded) return undefined;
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
