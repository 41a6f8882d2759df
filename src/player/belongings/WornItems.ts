import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../db/tables/items/EquipLocations';

/** What a character wears. Of two entries that claim a location, the one with the lower inventory index is found. */
export class WornItems {
    private sorted: ItemEntry[] = [];

    get entries(): readonly ItemEntry[] {
        return this.sorted;
    }

    /** Ammunition stays in the inventory, and is counted there. */
    get count(): number {
        return this.sorted.filter(({ location }) => location && location !== EquipLocations.AMMO).length;
    }

    get(index: number): ItemEntry | undefined {
        return this.sorted.find((entry) => entry.index === index);
    }

    set(entry: ItemEntry): void {
        this.delete(entry.index);
        this.sorted = [...this.sorted, entry].sort((a, b) => a.index - b.index);
    }

    delete(index: number): void {
        this.sorted = this.sorted.filter((entry) => entry.index !== index);
    }

    clear(): void {
        this.sorted = [];
    }

    /** By where it could be worn, or by where it is shown. */
    findBy(field: 'location' | 'equipped', locations: number): ItemEntry | undefined {
        for (const entry of this.sorted) {
            if ((entry[field] ?? 0) & locations) return entry;
        }
        return undefined;
    }

    /** By the best that an entry says about where it is worn. */
    findWornOn(locations: number): ItemEntry | undefined {
        return this.sorted.find(
            ({ equipped, WearState, location, WearLocation }) =>
                (equipped || WearState || location || WearLocation || 0) & locations,
        );
    }
}
