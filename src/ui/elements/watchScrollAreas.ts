import { Disposables } from '../../core/Disposables';
import { Scrollbar } from './Scrollbar';

/** Windows go on laying out their content after they are shown. */
const LATE_SCANS_MS = [50, 150, 500];
const HIDDEN = /display: ?none/;
/** Nothing scrolls inside these, and asking would style hundreds of rows that are out of view. */
const PLAIN_ROW = '.item-grid > .item, .item-rows > .item, [data-plain-rows] > *';

function scan(element: Element): void {
    if (!(element instanceof HTMLElement) || element.matches(PLAIN_ROW)) return;
    const { overflowY } = getComputedStyle(element);
    if (overflowY === 'auto' || overflowY === 'scroll') Scrollbar.applyDOMScrollbar(element);
    for (const child of [...element.children]) scan(child);
}

/** Other rules may hold inside the element now, or it has become visible. */
function isRestyled({ attributeName, oldValue, target }: MutationRecord): boolean {
    if (attributeName === 'class') return true;
    return HIDDEN.test(oldValue ?? '') && (target as HTMLElement).style.display !== 'none';
}

/** Only what has come or changed: a chat or a storage holds thousands of elements. */
function scanChanges(changes: readonly MutationRecord[]): void {
    const changed = new Set<Node>();
    for (const change of changes) {
        for (const node of change.addedNodes) changed.add(node);
        if (change.type === 'attributes' && isRestyled(change)) changed.add(change.target);
    }
    for (const node of changed) if (node instanceof HTMLElement && node.isConnected) scan(node);
}

/** Treats the scrollable elements of a shown window, also those that come later, until the watch is ended. */
export function watchScrollAreas(root: ShadowRoot, container: HTMLElement): () => void {
    const owned = new Disposables();
    // Dozens of windows wait hidden on every map, and styles are dearest to ask for where nothing is drawn.
    const scanUnlessHidden = () => HIDDEN.test(root.host.getAttribute('style') ?? '') || scan(container);
    const start = () => {
        if (!container.isConnected) return;
        scanUnlessHidden();
        for (const delayMs of LATE_SCANS_MS) {
            const timer = setTimeout(scanUnlessHidden, delayMs);
            owned.add(() => clearTimeout(timer));
        }
        const hostWatch = new MutationObserver((changes) => changes.some(isRestyled) && scanUnlessHidden());
        owned.add(() => hostWatch.disconnect());
        hostWatch.observe(root.host, { attributeFilter: ['style'], attributeOldValue: true });
        const watch = new MutationObserver(scanChanges);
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
