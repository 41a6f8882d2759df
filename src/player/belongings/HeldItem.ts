import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import type { ItemList, ItemListChange } from './ItemList';

interface Holder {
    /** The thing is still there, with other values. */
    onChange?(entry: ItemEntry): void;
    /** The thing has gone, or another one has its index now. */
    onGone(): void;
}

const CARDS = ['card1', 'card2', 'card3', 'card4'] as const;

/** A list that is told again brings new records of the same things. */
export const isSameThing = (a: ItemEntry, b: ItemEntry): boolean =>
    a === b || (a.ITID === b.ITID && CARDS.every((card) => (a.slot?.[card] ?? 0) === (b.slot?.[card] ?? 0)));

/** Whether that very thing is still in the list: while the player is asked for an amount, another may get its index. */
export function isStillIn(list: ItemList, entry: ItemEntry): boolean {
    const listed = list.get(entry.index);
    return listed !== undefined && isSameThing(listed, entry);
}

/**
 * One thing of a bag, a cart or a storage that a window works with: the window holds the thing itself and not its
 * index, which the next thing may get.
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

    /** Undefined once it has gone or been released. */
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
