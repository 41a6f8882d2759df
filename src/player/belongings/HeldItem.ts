import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import type { ItemList, ItemListChange } from './ItemList';

interface Holder {
    /** The held item is still in its list, but some of its values have changed. */
    onChange?(entry: ItemEntry): void;
    /** The held item has left its list, or another item has its index now. */
    onGone(): void;
}

const CARDS = ['card1', 'card2', 'card3', 'card4'] as const;

/** Compares what stays the same when the server sends a list again, with new records for the same items. */
export const isSameThing = (a: ItemEntry, b: ItemEntry): boolean =>
    a === b || (a.ITID === b.ITID && CARDS.every((card) => (a.slot?.[card] ?? 0) === (b.slot?.[card] ?? 0)));

/**
 * Whether exactly this item is still in the list. While the player enters an amount, another item may get its index.
 */
export function isStillIn(list: ItemList, entry: ItemEntry): boolean {
    const listed = list.get(entry.index);
    return listed !== undefined && isSameThing(listed, entry);
}

/**
 * One item of a bag, a cart or a storage that a window works with. The window keeps the item itself and not its index,
 * because the next item may get that index.
 */
export class HeldItem {
    private held: ItemEntry | undefined;
    private readonly holder: Holder;
    private readonly unfollow: () => void;

    constructor(list: ItemList, entry: ItemEntry, holder: Holder) {
        this.held = entry;
        this.holder = holder;
        this.unfollow = list.onChange((change) => this.follow(change));
    }

    /** Undefined once the item has left its list or has been released. */
    get entry(): ItemEntry | undefined {
        return this.held;
    }

    release(): void {
        this.held = undefined;
        this.unfollow();
    }

    private follow(change: ItemListChange<ItemEntry>): void {
        const { held } = this;
        if (!held || (change.kind !== 'cleared' && change.entry.index !== held.index)) return;
        if (change.kind === 'cleared' || change.kind === 'removed' || !isSameThing(change.entry, held)) {
            this.release();
            this.holder.onGone();
            return;
        }
        this.held = change.entry;
        this.holder.onChange?.(change.entry);
    }
}
