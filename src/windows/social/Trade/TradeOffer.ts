import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';

/** The inventory index that stands for money. */
export const ZENY_INDEX = 0;
const MAX_ITEMS = 10;
const ALREADY_OFFERED_MESSAGE = 51;
const BOX_FULL_MESSAGE = 297;

interface Offered {
    readonly amount: number;
    /** As the inventory had it when it was offered. Money has none. */
    readonly entry?: ItemEntry;
}

/** What the player has put forward in a trade and the server has not refused, by inventory index. */
export class TradeOffer {
    private readonly offers = new Map<number, Offered>();
    private readonly accepted = new Set<number>();
    /** Offers of a trade that ended before the server had answered them. */
    private readonly late = new Map<number, Offered>();

    /** Notes an offer, or else gives the message that says why it cannot be made. */
    propose(index: number, offered: Offered): number | undefined {
        if (this.offers.has(index)) return ALREADY_OFFERED_MESSAGE;
        if (index !== ZENY_INDEX && this.accepted.size >= MAX_ITEMS) return BOX_FULL_MESSAGE;
        this.offers.set(index, offered);
        // From now on an answer is about this offer.
        this.late.delete(index);
        return undefined;
    }

    /** Takes the server's answer, and gives the offer that it has accepted. */
    settle(index: number, isAccepted: boolean): Offered | undefined {
        if (this.accepted.has(index)) return undefined;
        if (!isAccepted) this.offers.delete(index);
        const offered = this.offers.get(index);
        if (offered && index !== ZENY_INDEX) this.accepted.add(index);
        return offered;
    }

    /**
     * The answer to an offer of a trade that has ended. What was accepted has left the bag all the same, and the server
     * gives it back.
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
