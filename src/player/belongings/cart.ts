import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemList } from './ItemList';
import { isWorn } from './itemRules';

interface CartLoad {
    readonly count: number;
    readonly countLimit: number;
    /** The weight in tenths of a unit, like all weights from the server. */
    readonly weight: number;
    readonly weightLimit: number;
}

const EMPTY: CartLoad = { count: 0, countLimit: 0, weight: 0, weightLimit: 0 };

class Cart {
    readonly items = new ItemList();
    private readonly loaded = new Emitter<[CartLoad]>();
    /** Tells when the server has sent the cart's item count and weight. */
    readonly onLoad = this.loaded.on;
    private told = EMPTY;

    get load(): CartLoad {
        return this.told;
    }

    setLoad(load: CartLoad): void {
        this.told = load;
        this.loaded.emit(load);
    }

    /**
     * Takes over a list from the server: each entry replaces the one with its index. Worn items are never in the cart.
     */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) if (!isWorn(entry)) this.items.set(entry);
    }

    /**
     * Removes all entries but these. After a lost connection, the server's full list lacks items that have gone
     * meanwhile.
     */
    keepOnly(indexes: ReadonlySet<number>): void {
        for (const { index } of [...this.items.entries]) if (!indexes.has(index)) this.items.delete(index);
    }

    add(entry: ItemEntry): void {
        if (!isWorn(entry)) this.items.add(entry);
    }

    clear(): void {
        this.items.clear();
        this.setLoad(EMPTY);
    }
}

export const cart = new Cart();

spans.stay.onEnd(() => cart.clear());
