import { countOf, type ItemEntry } from '../../../db/lookups/items/ItemEntry';
import { ItemTypes } from '../../../db/tables/items/ItemTypes';
import { ItemList } from '../../../player/belongings/ItemList';

export const UNLIMITED = Number.POSITIVE_INFINITY;
const SINGLE_TYPES: readonly number[] = [ItemTypes.WEAPON, ItemTypes.ARMOR, ItemTypes.PETEGG, ItemTypes.PETARMOR];

export interface BarterCurrency {
    readonly ITID: number;
    readonly refine_level: number;
    readonly amount: number;
}

/** A row of a shop. What a piece costs and weighs is as the shop's list gives it. */
export interface StoreEntry extends ItemEntry {
    count: number;
    readonly price?: number;
    readonly discountprice?: number;
    readonly overchargeprice?: number;
    /** How many a buying store wants; 0 for any number. */
    readonly maxCount?: number;
    readonly weight?: number;
    readonly currencyITID?: number;
    readonly currencyamount?: number;
    readonly currencyList?: readonly BarterCurrency[];
}

export interface BasketRules {
    /** What the amount's field of the request carries. */
    readonly maxAmount: number;
    readonly testsZeny?: boolean;
    readonly testsWeight?: boolean;
    /** A piece of equipment goes into the basket only once. */
    readonly takesSinglesOnce?: boolean;
}

/** What the player can pay and carry. */
interface Means {
    readonly zeny: number;
    readonly spareWeight: number;
}

/** The numbered message that a move brings about, and its values. */
type BasketNotice = readonly [messageId: number, ...values: number[]];

export const isSingle = ({ type }: ItemEntry): boolean => SINGLE_TYPES.includes(type);
const unitPrice = (entry: StoreEntry) => entry.discountprice || entry.overchargeprice || entry.price || 0;

/** What a shop offers or takes, and what of it the player has chosen. Entries go by their index. */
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

    /** The zeny has to suffice for the amount that was asked for, even where less is to be had. */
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

    /** Gives copies of what was chosen, in the order of the indexes, and puts it all back. */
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
