import { Disposables } from '../../core/Disposables';
import { Scrollbar } from './Scrollbar';

/** When to look for scrollable elements again after a window is shown, because its layout may still change. */
const LATE_SCANS_MS = [50, 150, 500];
const HIDDEN = /display: ?none/;
/**
 * Rows that never scroll. Skipping them is faster, because a check would compute the styles of hundreds of hidden rows.
 */
const PLAIN_ROW = '.item-grid > .item, .item-rows > .item, [data-plain-rows] > *';

function scan(element: Element): void {
    if (!(element instanceof HTMLElement) || element.matches(PLAIN_ROW)) return;
    const { overflowY } = getComputedStyle(element);
    if (overflowY === 'auto' || overflowY === 'scroll') Scrollbar.applyDOMScrollbar(element);
    for (const child of [...element.children]) scan(child);
}

/** Whether a change may have made elements scrollable: other style rules, or an element that has become visible. */
function isRestyled({ attributeName, oldValue, target }: MutationRecord): boolean {
    if (attributeName === 'class') return true;
    return HIDDEN.test(oldValue ?? '') && (target as HTMLElement).style.display !== 'none';
}

/** Checks only new and changed elements, because a chat or a storage has thousands. */
function scanChanges(changes: readonly MutationRecord[]): void {
    const changed = new Set<Node>();
    for (const change of changes) {
        for (const node of change.addedNodes) changed.add(node);
        if (change.type === 'attributes' && isRestyled(change)) changed.add(change.target);
    }
    for (const node of changed) if (node instanceof HTMLElement && node.isConnected) scan(node);
}

/**
 * Gives the scrollable elements of a shown window their scroll bars, including later ones. Returns a function that ends
 * it.
 */
export function watchScrollAreas(root: ShadowRoot, container: HTMLElement): () => void {
    const owned = new Disposables();
    // Hidden windows are skipped: dozens of them exist on every map, and reading styles is slowest in hidden elements.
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
