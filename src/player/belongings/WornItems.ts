import { Emitter } from '../../core/Emitter';
import { hasFeature } from '../../core/state/features';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { EquipLocations } from '../../db/tables/items/EquipLocations';

type WornChange =
    { readonly kind: 'worn' | 'takenOff'; readonly entry: ItemEntry; readonly locations: number } | { kind: 'cleared' };

/** The items that a character wears. When two entries claim a location, the one with the lower index is found. */
export class WornItems {
    private sorted: ItemEntry[] = [];
    private readonly changed = new Emitter<[WornChange]>();
    readonly onChange = this.changed.on;

    get entries(): readonly ItemEntry[] {
        return this.sorted;
    }

    /** The number of worn items without ammunition, which stays in the inventory and is counted there. */
    get count(): number {
        return this.sorted.filter(({ location }) => location && location !== EquipLocations.AMMO).length;
    }

    get(index: number): ItemEntry | undefined {
        return this.sorted.find((entry) => entry.index === index);
    }

    set(entry: ItemEntry, locations: number): void {
        this.delete(entry.index);
        entry.equipped = entry.WearState = locations;
        this.sorted = [...this.sorted, entry].sort((a, b) => a.index - b.index);
        this.changed.emit({ kind: 'worn', entry, locations });
    }

    delete(index: number): ItemEntry | undefined {
        const entry = this.get(index);
        if (!entry) return undefined;
        const { equipped: locations = 0 } = entry;
        entry.equipped = entry.WearState = 0;
        this.sorted = this.sorted.filter((other) => other !== entry);
        this.changed.emit({ kind: 'takenOff', entry, locations });
        return entry;
    }

    clear(): void {
        this.sorted = [];
        this.changed.emit({ kind: 'cleared' });
    }

    /** The item worn on any of these locations. */
    findOn(locations: number): ItemEntry | undefined {
        return this.sorted.find(({ equipped = 0 }) => equipped & locations);
    }

    /**
     * Returns the worn item that an item for these locations is compared with, or 0 if there is none. Clients without
     * the second equipment set compare no items.
     */
    isInEquipList(locations: number): ItemEntry | 0 {
        return (hasFeature('equipmentSwitch') && this.findOn(locations)) || 0;
    }
}
