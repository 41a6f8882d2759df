import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';

/** The inventory index that stands for money. */
export const ZENY_INDEX = 0;
const MAX_ITEMS = 10;
const ALREADY_OFFERED_MESSAGE = 51;
const BOX_FULL_MESSAGE = 297;

interface Offered {
    readonly amount: number;
    /** The inventory entry at the time of the offer. Money has none. */
    readonly entry?: ItemEntry;
}

/** The player's offers in a trade, by inventory index. Offers that the server has refused are left out. */
export class TradeOffer {
    private readonly offers = new Map<number, Offered>();
    private readonly accepted = new Set<number>();
    /** Offers of a trade that ended before the server had answered them. */
    private readonly late = new Map<number, Offered>();

    /** Adds an offer. If it cannot be made, the id of the message that says why is returned. */
    propose(index: number, offered: Offered): number | undefined {
        if (this.offers.has(index)) return ALREADY_OFFERED_MESSAGE;
        if (index !== ZENY_INDEX && this.accepted.size >= MAX_ITEMS) return BOX_FULL_MESSAGE;
        this.offers.set(index, offered);
        // From now on, an answer for this index is about the new offer, and not about one from an earlier trade.
        this.late.delete(index);
        return undefined;
    }

    /** Handles the server's answer, and returns the offer if it was accepted. */
    settle(index: number, isAccepted: boolean): Offered | undefined {
        if (this.accepted.has(index)) return undefined;
        if (!isAccepted) this.offers.delete(index);
        const offered = this.offers.get(index);
        if (offered && index !== ZENY_INDEX) this.accepted.add(index);
        return offered;
    }

    /**
     * Handles a late answer, for a trade that has already ended. An accepted item has left the bag all the same, and
     * the server gives it back.
     */
    settleLate(index: number): Offered | undefined {
        const offered = this.late.get(index);
        this.late.delete(index);
        return offered;
    }

    clear(): void {
        for (const [index, offered] of this.offers) if (!this.accepted.has(index)) this.late.set(index, offered);
        this.offers.clear();
        this.accepted.clear();
    }
}
