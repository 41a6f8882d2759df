import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { isSameThing } from '../../../player/belongings/HeldItem';
import { ItemList } from '../../../player/belongings/ItemList';

export const UNLIMITED = Number.POSITIVE_INFINITY;
const SINGLE_TYPES: readonly number[] = [ItemTypes.WEAPON, ItemTypes.ARMOR, ItemTypes.PETEGG, ItemTypes.PETARMOR];

export interface BarterCurrency {
    readonly ITID: number;
    readonly refine_level: number;
    readonly amount: number;
}

/** A row of a shop. Price and weight of a piece are as in the shop's list. */
export interface StoreEntry extends ItemEntry {
    count: number;
    readonly price?: number;
    readonly discountprice?: number;
    readonly overchargeprice?: number;
    /** The number that a buying store wants; 0 means any number. */
    readonly maxCount?: number;
    readonly weight?: number;
    readonly currencyITID?: number;
    readonly currencyamount?: number;
    readonly currencyList?: readonly BarterCurrency[];
}

export interface BasketRules {
    /** The largest amount that the request's field can hold. */
    readonly maxAmount: number;
    readonly testsZeny?: boolean;
    readonly testsWeight?: boolean;
    /** Whether a piece of equipment can go into the basket only once. */
    readonly takesSinglesOnce?: boolean;
}

/** The zeny that the player can pay, and the weight that the character can carry. */
interface Means {
    readonly zeny: number;
    readonly spareWeight: number;
}

/** A message that tells the player about a limit: its number, and the values in its text. */
type BasketNotice = readonly [messageId: number, ...values: number[]];

export const isSingle = ({ type }: ItemEntry): boolean => SINGLE_TYPES.includes(type);
const unitPrice = (entry: StoreEntry) => entry.discountprice || entry.overchargeprice || entry.price || 0;

/** The goods of a shop, and what the player has chosen of them. Entries are found by their index. */
export class Basket {
    readonly remaining = new ItemList<StoreEntry>();
    readonly chosen = new ItemList<StoreEntry>();
    private offers = new Map<number, StoreEntry>();
    private rules: BasketRules = { maxAmount: 0 };

    get cost(): number {
        return this.chosen.entries.reduce((sum, entry) => sum + unitPrice(entry) * entry.count, 0);
    }

    get weight(): number {
        return this.chosen.entries.reduce((sum, { weight = 0, count }) => sum + weight * count, 0);
    }

    fill(offers: readonly StoreEntry[], rules = this.rules): void {
        this.rules = rules;
        this.offers = new Map(offers.map((offer) => [offer.index, offer]));
        this.remaining.clear();
        this.chosen.clear();
        for (const offer of offers) this.setAmount(offer, 0);
    }

    getOffer(index: number): StoreEntry | undefined {
        return this.offers.get(index);
    }

    amountOf(index: number): number {
        const entry = this.chosen.get(index);
        return entry ? countOf(entry) : 0;
    }

    /**
     * Puts goods into the basket. The zeny must be enough for the whole amount that was asked for, even if the shop has
     * less.
     */
    add(index: number, asked: number, means: Means): BasketNotice | undefined {
        const { rules } = this;
        const offer = this.offers.get(index);
        const before = this.amountOf(index);
        if (!offer || !(asked > 0) || (rules.takesSinglesOnce && isSingle(offer) && before > 0)) return undefined;
        if (rules.testsZeny && this.cost + unitPrice(offer) * asked > means.zeny) return [55];
        const amount = Math.min(before + asked, offer.count, rules.maxAmount);
        const addedWeight = (offer.weight ?? 0) * (amount - before);
        if (rules.testsWeight && this.weight + addedWeight > means.spareWeight) return [56];
        this.setAmount(offer, amount);
        return offer.maxCount && amount > offer.maxCount ? [1739, offer.maxCount] : undefined;
    }

    takeOut(index: number, asked: number): void {
        const offer = this.offers.get(index);
        if (offer && asked > 0) this.setAmount(offer, Math.max(this.amountOf(index) - asked, 0));
    }

    /** Follows a change in the player's own items: no more can be sold than there are. */
    follow(index: number, held: ItemEntry | undefined): void {
        const offer = this.offers.get(index);
        if (!offer) return;
        offer.count = held && isSameThing(held, offer) ? countOf(held) : 0;
        if (offer.count === 0) this.offers.delete(index);
        this.setAmount(offer, Math.min(this.amountOf(index), offer.count));
    }

    /** Empties the basket, and returns copies of the chosen entries in the order of their indexes. */
    takeAll(): StoreEntry[] {
        const entries = this.chosen.entries.map((entry) => ({ ...entry })).sort((a, b) => a.index - b.index);
        for (const { index, count } of entries) this.takeOut(index, count);
        return entries;
    }

    private setAmount(offer: StoreEntry, amount: number): void {
        this.remaining.put(offer, offer.count - amount);
        this.chosen.put(offer, amount);
    }
}
