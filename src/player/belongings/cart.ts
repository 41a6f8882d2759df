import { Emitter } from '../../core/Emitter';
import { spans } from '../../core/state/spans';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { ItemList } from './ItemList';
import { isWorn } from './itemRules';

interface CartLoad {
    readonly count: number;
    readonly countLimit: number;
    /** In tenths, as all the server's weights. */
    readonly weight: number;
    readonly weightLimit: number;
}

const EMPTY: CartLoad = { count: 0, countLimit: 0, weight: 0, weightLimit: 0 };

/** What the player's push cart holds. */
class Cart {
    readonly items = new ItemList();
    private readonly loaded = new Emitter<[CartLoad]>();
    /** Tells when the server has said how full it is. */
    readonly onLoad = this.loaded.on;
    private told = EMPTY;

    get load(): CartLoad {
        return this.told;
    }

    setLoad(load: CartLoad): void {
        this.told = load;
        this.loaded.emit(load);
    }

    /** Each entry takes the place of the one with its index. What is worn is in no cart. */
    setItems(entries: readonly ItemEntry[]): void {
        for (const entry of entries) if (!isWorn(entry)) this.items.set(entry);
    }

    /** The server has told everything: what it has not named went while it could not be heard. */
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
