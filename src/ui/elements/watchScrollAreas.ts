import { Disposables } from '../../core/Disposables';
import { Scrollbar } from './Scrollbar';

/** Windows go on laying out their content after they are shown. */
const LATE_SCANS_MS = [50, 150, 500];
const HIDDEN = /display: ?none/;

function scan(root: HTMLElement): void {
    for (const element of [root, ...root.querySelectorAll<HTMLElement>('*')]) {
        const { overflowY } = getComputedStyle(element);
        if (overflowY === 'auto' || overflowY === 'scroll') Scrollbar.applyDOMScrollbar(element);
    }
}

/** Other rules may hold inside the window now, or something has become visible. */
function isRestyled({ type, attributeName, oldValue, target }: MutationRecord): boolean {
    if (type === 'childList') return false;
    if (attributeName === 'class') return true;
    return HIDDEN.test(oldValue ?? '') && (target as HTMLElement).style.display !== 'none';
}

function scanChanges(container: HTMLElement, changes: readonly MutationRecord[]): void {
    if (changes.some(isRestyled)) {
        scan(container);
        return;
    }
    // Only what has come: the chat grows by a line at a time and holds thousands of elements.
    for (const { addedNodes } of changes) {
        for (const node of addedNodes) if (node instanceof HTMLElement) scan(node);
    }
}

/** Treats the scrollable elements of a shown window, also those that come later, until the watch is ended. */
export function watchScrollAreas(root: ShadowRoot, container: HTMLElement): () => void {
    const owned = new Disposables();
    const start = () => {
        if (!container.isConnected) return;
        scan(container);
        for (const delayMs of LATE_SCANS_MS) {
            const timer = setTimeout(() => scan(container), delayMs);
            owned.add(() => clearTimeout(timer));
        }
        const watch = new MutationObserver((changes) => scanChanges(container, changes));
        owned.add(() => watch.disconnect());
        watch.observe(root, {
            subtree: true,
            childList: true,
            attributes: true,
            attributeFilter: ['style', 'class'],
            attributeOldValue: true,
        });
    };
    const timer = setTimeout(start);
    owned.add(() => clearTimeout(timer));
    return () => owned.dispose();
}
