import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemList } from './ItemList';
import { getFavoritePlacement, isMountItem, isWorn, staysCarried } from './itemRules';
import { WornItems } from './WornItems';

const BASE_LIMIT = 100;

/** What the player sets in the inventory's footer. */
export interface ItemLocks {
    /** Nothing can be thrown on the ground. */
    itemlock?: boolean;
    /** An item's details open beside those of what is worn. */
    itemcomp?: boolean;
    /** Favourites are not offered to traders. */
    npcsalelock?: boolean;
}

/** What the player's character has on it, as the map server tells it. Each thing keeps its index, carried or worn. */
class Bag {
    /** What the inventory lists. Ammunition and a rented mount stay in it while they are worn. */
    readonly carried = new ItemList();
    readonly worn = new WornItems();
    /** What is registered for the second set: one thing for each location, carried or worn. */
    readonly secondSet = new ItemList();
    /** Indexes of what has come since the player last looked. */
    readonly newItems: number[] = [];
    /** Empty where the inventory has no footer. Its preferences keep them. */
    locks: Readonly<ItemLocks> = {};

    private readonly arrived = new Emitter<[entry: ItemEntry]>();
    /** Tells when something has come in: neither what a list tells again nor what comes off the body. */
    readonly onArrival = this.arrived.on;
    private readonly resized = new Emitter();
    /** Tells when more or fewer entries can be carried. */
    readonly onLimit = this.resized.on;
    private extension = 0;

    /** How many entries can be carried. */
    get limit(): number {
        return BASE_LIMIT + this.extension;
    }

    /** How many there are, those on the body included. */
    get count(): number {
        const carried = this.carried.entries.filter((entry) => !(isMountItem(entry) && entry.equipped));
        return carried.length + this.worn.count;
    }

    find(index: number): ItemEntry | undefined {
        return this.carried.get(index) ?? this.worn.get(index);
    }

    /** Carried and worn, each once. */
    listAll(): ItemEntry[] {
        const wornOnly = this.worn.entries.filter(({ index }) => !this.carried.get(index));
        return [...this.carried.entries, ...wornOnly];
    }

    /** How many entries more than usual the server allows. */
    setExtension(entries: number): void {
        this.extension = entries;
        this.resized.emit();
    }

    /** Takes over a list of the server's: each entry takes the place of the one with its index, the others stay. */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) this.place(entry);
    }

    /** The server has told everything: what it has not named went while it could not be heard. */
    keepOnly(indexes: ReadonlySet<number>): void {
        for (const { index } of this.listAll()) {
            if (indexes.has(index)) continue;
            this.carried.delete(index);
            this.forgetUnlessKept(index);
        }
    }

    /** Something has come in: it joins the stack with its index, or else a copy is listed. */
    addItem(entry: ItemEntry): void {
        const { index } = entry;
        if (this.carried.get(index)) this.carried.add(entry);
        else this.place({ ...entry });
        this.markNew(index);
    }

    /** Draws the player's eye to an entry, as to one that has just come in. */
    markNew(index: number): void {
        const entry = this.carried.get(index);
        if (!entry) return;
        if (!this.newItems.includes(index)) this.newItems.push(index);
        this.carried.touch(index);
        this.arrived.emit(entry);
    }

    /** Takes pieces from a carried stack and gives its entry; undefined when nothing was taken. */
    removeItem(index: number, count: number): ItemEntry | undefined {
        const entry = this.carried.take(index, count);
        if (count > 0) this.forgetUnlessKept(index);
        return entry;
    }

    /** A count of 0 or less removes the stack. */
    updateItem(index: number, count: number): void {
        this.carried.setCount(index, count);
        if (!(count > 0)) this.forgetUnlessKept(index);
    }

    equip(entry: ItemEntry, locations: number): void {
        if (!staysCarried(entry)) this.carried.delete(entry.index);
        else if (!this.carried.get(entry.index)) this.carried.set(entry);
        this.worn.set(entry, locations);
        this.carried.touch(entry.index);
    }

    /** What comes off the body is carried again, and nothing new. */
    unEquip(index: number): ItemEntry | undefined {
        const entry = this.worn.delete(index);
        if (!entry) return undefined;
        if (this.carried.get(index)) this.carried.touch(index);
        else this.carried.set(entry);
        return entry;
    }

    /** Something about an entry is other than before, such as its cards. */
    change(index: number, changes: Partial<ItemEntry>): ItemEntry | undefined {
        const entry = this.find(index);
        if (!entry) return undefined;
        Object.assign(entry, changes);
        if (entry.equipped) this.worn.set(entry, entry.equipped);
        this.carried.touch(index);
        return entry;
    }

    updatePlaceETCTab(index: number, isFavorite: boolean): void {
        const entry = this.carried.get(index);
        if (!entry) return;
        entry.PlaceETCTab = isFavorite ? getFavoritePlacement(entry) : 0;
        this.carried.touch(index);
    }

    /** Registers something for the second set, and gives what had its location until now. */
    register(entry: ItemEntry): ItemEntry | undefined {
        const displaced = this.secondSet.entries.find(({ location }) => location === entry.location);
        if (displaced) this.unregister(displaced.index);
        this.secondSet.set(entry);
        this.carried.touch(entry.index);
        return displaced;
    }

    unregister(index: number): ItemEntry | undefined {
        const entry = this.secondSet.delete(index);
        this.carried.touch(index);
        return entry;
    }

    clearNewItems(): void {
        for (const index of this.newItems.splice(0)) this.carried.touch(index);
    }

    /** The map server is about to tell everything anew. */
    clear(): void {
        this.newItems.length = 0;
        this.secondSet.clear();
        this.worn.clear();
        this.carried.clear();
        this.setExtension(0);
    }

    private place(entry: ItemEntry): void {
        const { index, ITID } = entry;
        const { equipped = 0 } = this.worn.get(index) ?? {};
        if (this.secondSet.get(index)?.ITID === ITID) this.secondSet.set(entry);
        else this.secondSet.delete(index);
        if (isWorn(entry)) {
            this.equip(entry, entry.WearState ?? 0);
            return;
        }
        this.carried.set(entry);
        // Ammunition is told to be in use only when that changes.
        if (equipped && entry.WearState) this.worn.set(entry, equipped);
        else this.worn.delete(index);
    }

    private forgetUnlessKept(index: number): void {
        if (this.carried.get(index)) return;
        this.worn.delete(index);
        this.secondSet.delete(index);
        const newAt = this.newItems.indexOf(index);
        if (newAt >= 0) this.newItems.splice(newAt, 1);
    }
}

export const bag = new Bag();

spans.stay.onEnd(() => bag.clear());
