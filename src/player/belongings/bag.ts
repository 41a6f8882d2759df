import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemList } from './ItemList';
import { getFavoritePlacement, isMountItem, isWorn, staysCarried } from './itemRules';
import { WornItems } from './WornItems';

const BASE_LIMIT = 100;

/** The switches in the inventory's footer. */
export interface ItemLocks {
    /** Whether the player is kept from dropping items on the ground. */
    itemlock?: boolean;
    /** Whether an item's details open beside those of the worn item that it would replace. */
    itemcomp?: boolean;
    /** Whether favourite items are left out when the player sells to an NPC. */
    npcsalelock?: boolean;
}

/** All items that the player's character carries or wears. An item keeps its index when it is put on or taken off. */
class Bag {
    /** The items in the inventory window. Ammunition and a rented mount stay here while they are worn. */
    readonly carried = new ItemList();
    readonly worn = new WornItems();
    /** Items registered for the second equipment set: one for each location, carried or worn. */
    readonly secondSet = new ItemList();
    /** Indexes of the items that have arrived since the player last looked. */
    readonly newItems: number[] = [];
    /** The switches, which the inventory's preferences store. Empty where the inventory has no footer. */
    locks: Readonly<ItemLocks> = {};

    private readonly arrived = new Emitter<[entry: ItemEntry]>();
    /** Tells when a new item arrives: not when the server repeats a list, nor when an item is taken off. */
    readonly onArrival = this.arrived.on;
    private readonly resized = new Emitter();
    /** Tells when the number of entries that can be carried has changed. */
    readonly onLimit = this.resized.on;
    private extension = 0;

    /** How many entries the player can carry. */
    get limit(): number {
        return BASE_LIMIT + this.extension;
    }

    /** The number of entries, worn items included. */
    get count(): number {
        const carried = this.carried.entries.filter((entry) => !(isMountItem(entry) && entry.equipped));
        return carried.length + this.worn.count;
    }

    find(index: number): ItemEntry | undefined {
        return this.carried.get(index) ?? this.worn.get(index);
    }

    /** All carried and worn items, each listed once. */
    listAll(): ItemEntry[] {
        const wornOnly = this.worn.entries.filter(({ index }) => !this.carried.get(index));
        return [...this.carried.entries, ...wornOnly];
    }

    /** Sets how many entries the server allows beyond the usual number. */
    setExtension(entries: number): void {
        this.extension = entries;
        this.resized.emit();
    }

    /** Takes over a list from the server: each entry replaces the one with its index, and all others stay. */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) this.place(entry);
    }

    /**
     * Removes all entries but these. After a lost connection, the server's full list lacks items that have gone
     * meanwhile.
     */
    keepOnly(indexes: ReadonlySet<number>): void {
        for (const { index } of this.listAll()) {
            if (indexes.has(index)) continue;
            this.carried.delete(index);
            this.forgetUnlessKept(index);
        }
    }

    /** Adds a new item to the stack with its index, or else lists a copy of it. */
    addItem(entry: ItemEntry): void {
        const { index } = entry;
        if (this.carried.get(index)) this.carried.add(entry);
        else this.place({ ...entry });
        this.markNew(index);
    }

    /** Marks an entry as new, so that the player notices it. */
    markNew(index: number): void {
        const entry = this.carried.get(index);
        if (!entry) return;
        if (!this.newItems.includes(index)) this.newItems.push(index);
        this.carried.touch(index);
        this.arrived.emit(entry);
    }

    /** Takes pieces from a carried stack and returns its entry, or undefined when nothing was taken. */
    removeItem(index: number, count: number): ItemEntry | undefined {
        const entry = this.carried.take(index, count);
        if (count > 0) this.forgetUnlessKept(index);
        return entry;
    }

    /** Sets the count of an entry. A count of 0 or less removes the stack. */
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

    /** Puts a worn item back among the carried ones, without marking it as new. */
    unEquip(index: number): ItemEntry | undefined {
        const entry = this.worn.delete(index);
        if (!entry) return undefined;
        if (this.carried.get(index)) this.carried.touch(index);
        else this.carried.set(entry);
        return entry;
    }

    /** Changes fields of an entry, such as its cards. */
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

    /** Registers an item for the second set and returns the one that had its location before. */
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

    /** Empties the bag, because the map server is about to send all items again. */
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
        // The server says that ammunition is in use only when that changes, so a repeated list leaves it as it was.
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
