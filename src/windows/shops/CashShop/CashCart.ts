const MAX_LINES = 8;
const MAX_AMOUNT = 99;

export interface CashItem {
    readonly itemId: number;
    readonly price: number;
    /** The tab from whose list the item comes. */
    readonly tab: number;
}

export interface CartLine extends CashItem {
    amount: number;
}

export type CartRefusal = 'full' | 'most' | 'least';

/** The items that the player wants to buy for cash points, and the state of the last purchase. */
export class CashCart {
    lines: CartLine[] = [];
    /** The item ids of the purchase that was sent last. */
    private sent: readonly number[] = [];
    /** The number of lines that the server has not answered yet. It answers them one by one. */
    private unanswered = 0;
    /** Whether the server has refused a line of the last purchase. */
    hasFailed = false;

    get total(): number {
        return this.lines.reduce((sum, { price, amount }) => sum + price * amount, 0);
    }

    add(item: CashItem, amount = 1): CartRefusal | undefined {
        if (!(amount >= 1)) return undefined;
        const line = this.find(item.itemId);
        if (!line && this.lines.length >= MAX_LINES) return 'full';
        if (line && line.amount >= MAX_AMOUNT) return 'most';
        if (line) line.amount = Math.min(line.amount + amount, MAX_AMOUNT);
        else this.lines.push({ ...item, amount: Math.min(amount, MAX_AMOUNT) });
        return undefined;
    }

    takeOne(itemId: number): CartRefusal | undefined {
        const line = this.find(itemId);
        if (!line) return undefined;
        if (line.amount <= 1) return 'least';
        line.amount--;
        return undefined;
    }

    delete(itemId: number): void {
        this.lines = this.lines.filter((line) => line.itemId !== itemId);
    }

    clear(): void {
        this.lines = [];
    }

    get isAnswered(): boolean {
        return this.unanswered === 0;
    }

    startPurchase(): CartLine[] {
        this.sent = this.lines.map(({ itemId }) => itemId);
        this.unanswered = this.lines.length;
        this.hasFailed = false;
        return this.lines.map((line) => ({ ...line }));
    }

    /**
     * Handles the answer for an item. A bought item leaves the cart, or it would be bought again. True when the whole
     * purchase has now succeeded. A repeated answer changes nothing, because the player may have put the same item in
     * again.
     */
    answer(itemId: number, isBought: boolean): boolean {
        if (this.isAnswered) return false;
        // Some servers answer for the whole purchase at once, without naming an item.
        this.unanswered = itemId === 0 ? 0 : this.unanswered - 1;
        if (isBought) this.delete(itemId);
        else this.hasFailed = true;
        const isDone = this.unanswered === 0 && !this.hasFailed;
        // Items that the player has added since then stay in the cart.
        if (isDone) for (const sentId of this.sent) this.delete(sentId);
        return isDone;
    }

    private find(itemId: number): CartLine | undefined {
        return this.lines.find((line) => line.itemId === itemId);
    }
}
