import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { SINGLE_TYPES } from '../../../db/tables/items/ItemTypes';
import { isSameThing } from '../../../player/belongings/HeldItem';
import { ItemList } from '../../../player/belongings/ItemList';

const MOST_WANTED = 9999;

export interface DraftEntry extends ItemEntry {
    count: number;
    /** The number of pieces that the player has. */
    readonly total: number;
    price: number;
}

export const isStackable = ({ type }: ItemEntry): boolean => !SINGLE_TYPES.includes(type);

/** The shop that a merchant is setting up. Refusals are given as message ids. */
export class ShopDraft {
    readonly available = new ItemList<DraftEntry>();
    readonly shop = new ItemList<DraftEntry>();
    isBuying = false;
    slotLimit = 0;
    private sources = new Map<number, DraftEntry>();

    get isFull(): boolean {
        return this.shop.entries.length >= this.slotLimit;
    }

    get storeList(): DraftEntry[] {
        return this.shop.entries.map((entry) => ({ ...entry })).sort((a, b) => a.index - b.index);
    }

    fill(entries: readonly ItemEntry[]): void {
        const sources = entries.map((entry) => ({ ...entry, count: countOf(entry), total: countOf(entry), price: 0 }));
        this.sources = new Map(sources.map((source) => [source.index, source]));
        this.available.clear();
        this.shop.clear();
        for (const source of sources) this.available.put(source, source.total);
    }

    /** Follows a change in the player's own items: the shop keeps as many as there are, or removes the entry. */
    follow(index: number, held: ItemEntry | undefined): void {
        const source = this.sources.get(index);
        if (!source) return;
        const total = held && isSameThing(held, source) ? countOf(held) : 0;
        const listed = this.shop.get(index);
        const mostOfShop = this.isBuying && total > 0 ? (listed?.count ?? 0) : total;
        const inShop = Math.min(listed?.count ?? 0, mostOfShop);
        const renewed = { ...source, ...(total > 0 && held), count: total, total, price: listed?.price ?? 0 };
        if (total > 0) this.sources.set(index, renewed);
        else this.sources.delete(index);
        if (listed) this.shop.put(renewed, inShop);
        this.available.put(renewed, this.isBuying && inShop > 0 ? 0 : total - inShop);
    }

    getSource(index: number): DraftEntry | undefined {
        return this.sources.get(index);
    }

    /** Checks the amount for a buying store. The bought items must fit onto the stack that the player already has. */
    checkAmount(amount: number, held: number): number | undefined {
        if (!this.isBuying) return undefined;
        if (amount >= MOST_WANTED) return 1742;
        return amount + held > MOST_WANTED ? 1728 : undefined;
    }

    /** Adds an item to the shop. The new price is then valid for all its pieces there. */
    add(source: DraftEntry, amount: number, price: number): number | undefined {
        if (!source.IsIdentified) return 603;
        const listed = this.shop.get(source.index);
        const count = this.isBuying ? amount : Math.min((listed?.count ?? 0) + amount, source.total);
        if (listed) listed.price = price;
        this.shop.put({ ...source, price }, count);
        this.available.put(source, this.isBuying ? 0 : source.total - count);
        return undefined;
    }

    /** Takes an item out of the shop. A buying store always takes out the whole entry. */
    takeOut(source: DraftEntry, amount: number): void {
        const count = this.isBuying ? 0 : Math.max((this.shop.get(source.index)?.count ?? 0) - amount, 0);
        this.shop.put(source, count);
        this.available.put(source, source.total - count);
    }

    /** The reason why the shop cannot open like this. */
    check(name: string, limit: number, zeny: number): number | undefined {
        if (this.shop.entries.length === 0) return 2494;
        if (this.isBuying && limit > zeny) return 3683;
        if (this.isBuying && limit <= 0) return 1730;
        return name === '' ? 225 : undefined;
    }
}
