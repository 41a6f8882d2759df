import { Disposables } from '../../core/Disposables';
import { listen } from '../../core/listen';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { type DragPayload, takeDrop } from './DragPayload';

/** The action for a drop, by the name of each source that the target accepts. */
export type DropRules<Dropped> = Readonly<Record<string, (dropped: Dropped, event: DragEvent) => void>>;

interface DropTargetOptions {
    /** Whether the mouse can drop here too, or only a finger. */
    readonly acceptsMouse?: boolean;
}

function allowDrop(event: DragEvent): void {
    event.preventDefault();
    event.stopImmediatePropagation();
}

/**
 * Makes an element accept drops by mouse and finger. Drops from other sources end here without effect. Returns a
 * function that ends it.
 */
export function attachDropTarget(
    element: HTMLElement,
    rules: DropRules<DragPayload>,
    { acceptsMouse = true }: DropTargetOptions = {},
): () => void {
    const onDrop = (event: DragEvent) => {
        const payload = takeDrop(event);
        if (payload && Object.hasOwn(rules, payload.from)) rules[payload.from](payload, event);
    };
    const owned = new Disposables();
    if (acceptsMouse) owned.add(listen(element, 'dragover', allowDrop));
    owned.add(listen(element, 'drop', onDrop));
    return () => owned.dispose();
}

/** Reads the item from a drop. Any page or program can drop a text, so the data is checked. */
function readDroppedItem({ type, data }: DragPayload): ItemEntry | undefined {
    if (type !== 'item' || !data) return undefined;
    const { index, ITID, count } = data;
    return [index, ITID, count ?? 1].every(Number.isInteger) ? (data as ItemEntry) : undefined;
}

/** Makes an element accept items only: `attachItemDropTarget(element, { Inventory: (entry) => … })`. */
export function attachItemDropTarget(
    element: HTMLElement,
    rules: DropRules<ItemEntry>,
    options?: DropTargetOptions,
): () => void {
    const takeItem = (payload: DragPayload, event: DragEvent) => {
        const entry = readDroppedItem(payload);
        if (entry) rules[payload.from](entry, event);
    };
    return attachDropTarget(element, Object.fromEntries(Object.keys(rules).map((from) => [from, takeItem])), options);
}
