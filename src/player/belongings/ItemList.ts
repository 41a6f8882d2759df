import { Emitter } from '../../core/Emitter';
import { countOf, type ItemEntry } from '../../db/lookups/items/ItemEntry';

export type ItemListChange<Entry> =
    | { readonly kind: 'added' | 'counted' | 'changed' | 'removed'; readonly entry: Entry }
    | { readonly kind: 'cleared' };

/** Stacks of items, one for each index. An `ItemListView` draws the list and follows its changes. */
export class ItemList<Entry extends ItemEntry = ItemEntry> {
    private readonly arrived: Entry[] = [];
    private readonly byIndex = new Map<number, Entry>();
    private readonly changed = new Emitter<[ItemListChange<Entry>]>();
    readonly onChange = this.changed.on;

    /** The stacks in the order in which they arrived; always the same array. */
    get entries(): readonly Entry[] {
        return this.arrived;
    }

    get(index: number): Entry | undefined {
        return this.byIndex.get(index);
    }

    findById(itemId: number): Entry | undefined {
        return this.arrived.find(({ ITID }) => ITID === itemId);
    }

    /** Lists this record itself, not a copy: it replaces the one with the same index, or else goes to the end. */
    set(entry: Entry): void {
        const replaced = this.get(entry.index);
        if (replaced) this.arrived[this.arrived.indexOf(replaced)] = entry;
        else this.arrived.push(entry);
        this.byIndex.set(entry.index, entry);
        this.changed.emit({ kind: 'added', entry });
    }

    /** Adds the pieces to the stack with the same index, or else lists a copy at the end. Returns the listed entry. */
    add(entry: Entry): Entry {
        const listed = this.get(entry.index);
        if (listed) {
            this.setCount(listed.index, countOf(listed) + countOf(entry));
            return listed;
        }
        const copy = { ...entry };
        this.set(copy);
        return copy;
    }

    /**
     * Takes pieces from a stack and returns its entry, or undefined when nothing was taken. A stack that is used up
     * leaves the list; its entry keeps the old count.
     */
    take(index: number, count: number): Entry | undefined {
        const entry = this.get(index);
        if (!entry || !(count > 0)) return undefined;
        return count < countOf(entry) ? this.setCount(index, countOf(entry) - count) : this.delete(index);
    }

    /** A count of 0 or less removes the stack. */
    setCount(index: number, count: number): Entry | undefined {
        const entry = this.get(index);
        if (!entry) return undefined;
        entry.count = count;
        if (count > 0) this.changed.emit({ kind: 'counted', entry });
        else this.delete(index);
        return entry;
    }

    /** Sets how many pieces of an entry the list holds. A stack keeps its place; a new one is a copy at the end. */
    put(entry: Entry, count: number): void {
        if (this.byIndex.has(entry.index)) this.setCount(entry.index, count);
        else if (count > 0) this.set({ ...entry, count });
    }

    /** Tells listeners that an entry's fields, or the marks on it, have changed. */
    touch(index: number): void {
        const entry = this.get(index);
        if (entry) this.changed.emit({ kind: 'changed', entry });
    }

    delete(index: number): Entry | undefined {
        const entry = this.get(index);
        if (!entry) return undefined;
        this.byIndex.delete(index);
        this.arrived.splice(this.arrived.indexOf(entry), 1);
        this.changed.emit({ kind: 'removed', entry });
        return entry;
    }

    clear(): void {
        this.arrived.length = 0;
        this.byIndex.clear();
        this.changed.emit({ kind: 'cleared' });
    }
}
