import { after } from '../../core/after';
import { Emitter } from '../../core/Emitter';
import { readServiceReply, type ServiceReply } from '../../player/chat/readServiceReply';
import { ServiceCommands } from '../kit/ServiceCommands';

const DEFAULT_TIMEOUT_MS = 15_000;
/** The largest number of pieces in a purchase, and of tokens in a purchase or a transfer. */
export const MOST_AT_ONCE = 30_000;
/** The shop's message while there is nothing else to report. */
export const INVITATION = 'Choose an item. Purchases arrive in your inventory.';

const PURCHASE_TEXTS: Readonly<Record<number, string>> = {
    0: 'Purchase complete. Your items are in your inventory.',
    2: 'Not enough carried Hearthvale Tokens.',
    4: 'Your inventory is too heavy.',
    5: 'Make room in your inventory.',
};
const PURCHASE_REFUSED =
    'Purchase refused. Check the server message for the account limit, item availability or inventory requirements.';
const TRANSFER_DONE = 'Tokens transferred. You can now confirm your purchase.';
const TRANSFER_REFUSED = 'Transfer refused. Check your wallet balance, inventory space and server message.';
const NOT_CONFIRMED =
    'The server has not confirmed this request. Reconnect before trying again; do not repeat the purchase.';
const ANSWER_LOST = 'The connection was lost before the server answered. Check your inventory, then refresh the shop.';

export interface ShopItem {
    readonly itemId: number;
    readonly price: number;
    readonly tab: number;
}

export interface ShopPurchase {
    readonly itemId: number;
    readonly amount: number;
    readonly tab: number;
}

export interface ShopReceipt {
    readonly id: number;
    readonly kind: 'buy' | 'withdraw';
    readonly itemId?: number;
    readonly success: boolean;
}

export interface ShopState {
    /** True when the server has answered the last opening of the shop. */
    ready: boolean;
    items: ShopItem[];
    /**
     * The tokens that the character carries, and those in the account's wallet. Both are null until the server has told
     * them.
     */
    carried: number | null;
    wallet: number | null;
    /** How many pieces are left, by item id. Items without an entry are not limited. */
    stock: Record<number, { readonly remaining: number; readonly limit: number }>;
    /** True while a purchase or a transfer waits for the server. */
    busy: boolean;
    message: string;
    /** The result of the last completed purchase or transfer. */
    receipt?: ShopReceipt;
}

export interface ShopOptions {
    send(kind: 'open' | 'close' | 'buy', data?: ShopPurchase): void;
    /** Sends a chat command as the character that is played. */
    command(text: string): unknown;
    /** A text that identifies the login and the character; nothing while nobody plays. */
    identity(): string | null | undefined;
    readonly timeout?: number;
}

type Rows = readonly { readonly itemId: number; readonly price: number }[];
type ShopPacket =
    | [kind: 'open', packet: { readonly cashPoints: number }]
    | [kind: 'list', packet: { readonly tabNum: number; readonly items: Rows }]
    | [kind: 'result', packet: { readonly result: number; readonly cashPoints: number }];

type Pending =
    | { readonly kind: 'buy'; readonly itemId: number; readonly amount: number }
    | { readonly kind: 'withdraw'; readonly nonce: number };

const createState = (): ShopState => ({
    ready: false,
    items: [],
    carried: null,
    wallet: null,
    stock: {},
    busy: false,
    message: '',
});

const isAmount = (amount: number) => Number.isInteger(amount) && amount >= 1 && amount <= MOST_AT_ONCE;

class TokenShop {
    private readonly options: ShopOptions;
    private changed = new Emitter();
    private state = createState();
    private owner: string | undefined;
    private active = false;
    /** True when the shop was closed during a purchase or a transfer, so that the server must still be told. */
    private isClosingDue = false;
    /**
     * How many openings of the shop the server has not answered yet. The cash shop window never gets these answers,
     * even if this shop is closed by then.
     */
    private unansweredOpenings = 0;
    private pending: Pending | undefined;
    private cancelTimeout: (() => void) | undefined;
    /**
     * The number of the last command, which its answer repeats. It never starts again at 0, so that no old answer
     * matches.
     */
    private revision = 0;
    private receipts = 0;

    constructor(options: ShopOptions) {
        this.options = options;
    }

    /** Calls a listener with the state at once and after every change. */
    subscribe(listener: (state: Readonly<ShopState>) => void): () => void {
        this.checkIdentity();
        const tell = () => listener({ ...this.state, items: [...this.state.items] });
        const unsubscribe = this.changed.on(tell);
        tell();
        return unsubscribe;
    }

    open(): boolean {
        if (!this.checkIdentity()) return false;
        this.active = true;
        this.isClosingDue = false;
        if (!this.pending) {
            const message = 'Connecting to the Item Shop…';
            Object.assign(this.state, { ready: false, items: [], stock: {}, wallet: null, message });
            this.sendOpening();
            this.askStatus();
        }
        this.changed.emit();
        return true;
    }

    /**
     * Closes the shop. Only the answer to a waiting purchase or transfer is still taken; all else goes to the cash shop
     * window.
     */
    close(): void {
        if (this.checkIdentity()) {
            if (!this.pending) this.options.send('close');
            else if (this.active) this.isClosingDue = true;
        }
        this.active = false;
    }

    /** Buys an item at the price that the player has seen. False when that is no longer possible. */
    buy(itemId: number, amount: number, price: number): boolean {
        if (!this.canStart() || !isAmount(amount)) return false;
        const { items, carried, stock } = this.state;
        const item = items.find((listed) => listed.itemId === itemId && listed.price === price);
        const isAffordable = amount * price <= Math.min(MOST_AT_ONCE, carried ?? 0);
        if (!item || !isAffordable || amount > (stock[itemId]?.remaining ?? amount)) return false;
        this.wait({ kind: 'buy', itemId, amount }, 'Confirming purchase with the server…');
        this.options.send('buy', { itemId, amount, tab: item.tab });
        return true;
    }

    /** Moves tokens from the account's wallet to the character. */
    withdraw(amount: number): boolean {
        if (!this.canStart() || !isAmount(amount) || amount > (this.state.wallet ?? 0)) return false;
        const nonce = ++this.revision;
        this.wait({ kind: 'withdraw', nonce }, 'Transferring wallet tokens to your inventory…');
        this.options.command(ServiceCommands.withdraw(amount, nonce));
        return true;
    }

    /**
     * Handles a packet of the cash shop. True when it was for this shop, so that the cash shop window must not get it.
     */
    packet(...[kind, packet]: ShopPacket): boolean {
        this.checkIdentity();
        const isAwaited = kind === 'open' && this.unansweredOpenings > 0;
        if (isAwaited) this.unansweredOpenings--;
        // The cash shop window has opened the server's shop meanwhile, so it must not be closed.
        else if (kind === 'open' && !this.active) this.isClosingDue = false;
        const isReceipt = kind === 'result' && this.pending?.kind === 'buy';
        if (!this.active && !isReceipt) return isAwaited;
        if (kind === 'list') this.addItems(packet.items, packet.tabNum);
        else this.state.carried = packet.cashPoints;
        if (kind === 'result') this.endPurchase(packet.result);
        if (kind === 'open') {
            this.state.ready = true;
            if (!this.pending) this.state.message = INVITATION;
        }
        this.changed.emit();
        return true;
    }

    /** Handles a chat line. True when it was an answer for the shop, which must not be shown. */
    consume(text: string): boolean {
        this.checkIdentity();
        const reply = readServiceReply(text);
        const isConcerned = this.active || this.pending;
        if (isConcerned && reply?.kind === 'shopStock') this.readStock(reply);
        if (isConcerned && reply?.kind === 'shopBalance') this.readBalance(reply);
        return reply?.kind === 'shopStock' || reply?.kind === 'shopBalance';
    }

    /**
     * Runs when a lost connection is back. Earlier requests get no answer any more, and the shop must be loaded again
     * before anything else can be bought.
     */
    reconnect(): void {
        this.unansweredOpenings = 0;
        if (!this.checkIdentity() || !this.pending) return;
        const { pending } = this;
        const itemId = pending.kind === 'buy' ? pending.itemId : undefined;
        this.complete({ kind: pending.kind, itemId, success: false }, ANSWER_LOST);
        this.state.ready = false;
        this.closeIfDue();
        this.changed.emit();
    }

    dispose(): void {
        this.cancelTimeout?.();
        this.changed = new Emitter();
    }

    /** Clears everything that belongs to another login or character. False while nobody plays. */
    checkIdentity(): boolean {
        const identity = this.options.identity() || undefined;
        if (identity !== this.owner) {
            this.cancelTimeout?.();
            this.owner = identity;
            this.pending = undefined;
            this.active = false;
            this.isClosingDue = false;
            this.unansweredOpenings = 0;
            this.state = createState();
        }
        return identity !== undefined;
    }

    private canStart(): boolean {
        return this.checkIdentity() && !this.pending && this.active && this.state.ready;
    }

    private sendOpening(): void {
        this.unansweredOpenings++;
        this.options.send('open');
    }

    private askStatus(): void {
        this.options.command(ServiceCommands.shopStatus(++this.revision));
    }

    /** Waits for the server. The time-out allows no new purchase, since the server may have carried out this one. */
    private wait(pending: Pending, message: string): void {
        this.pending = pending;
        Object.assign(this.state, { busy: true, message });
        this.cancelTimeout?.();
        this.cancelTimeout = after(this.options.timeout ?? DEFAULT_TIMEOUT_MS, () => {
            this.state.message = NOT_CONFIRMED;
            this.changed.emit();
        });
        this.changed.emit();
    }

    private complete(outcome: Omit<ShopReceipt, 'id'>, message: string): void {
        this.cancelTimeout?.();
        this.pending = undefined;
        Object.assign(this.state, { busy: false, message, receipt: { id: ++this.receipts, ...outcome } });
    }

    private addItems(rows: Rows, tab: number): void {
        const { items } = this.state;
        for (const { itemId, price } of rows) {
            if (!Number.isInteger(itemId) || !Number.isInteger(price) || price < 1) continue;
            const place = items.findIndex((item) => item.itemId === itemId);
            items[place < 0 ? items.length : place] = { itemId, price, tab };
        }
    }

    private endPurchase(result: number): void {
        if (this.pending?.kind !== 'buy') return;
        const { itemId, amount } = this.pending;
        const { stock } = this.state;
        const success = result === 0;
        if (success && stock[itemId]) {
            stock[itemId] = { ...stock[itemId], remaining: Math.max(stock[itemId].remaining - amount, 0) };
        }
        this.complete({ kind: 'buy', itemId, success }, PURCHASE_TEXTS[result] ?? PURCHASE_REFUSED);
        this.askStatus();
        this.closeIfDue();
    }

    private closeIfDue(): boolean {
        const isDue = this.isClosingDue;
        this.isClosingDue = false;
        if (isDue) this.options.send('close');
        return isDue;
    }

    private readStock({ nonce, itemId, remaining, limit }: ServiceReply<'shopStock'>): void {
        if (nonce !== this.revision || remaining > limit) return;
        this.state.stock[itemId] = { remaining, limit };
        this.changed.emit();
    }

    private readBalance({ command, nonce, isOk, wallet, carried }: ServiceReply<'shopBalance'>): void {
        if (command === 'withdraw' && this.pending?.kind === 'withdraw' && nonce === this.pending.nonce) {
            this.complete({ kind: 'withdraw', success: isOk }, isOk ? TRANSFER_DONE : TRANSFER_REFUSED);
            Object.assign(this.state, { wallet, carried });
            // When the shop is opened again, the server counts the character's tokens again.
            if (!this.closeIfDue()) this.sendOpening();
        } else if (command === 'status' && nonce === this.revision) {
            Object.assign(this.state, { wallet, carried });
        }
        this.changed.emit();
    }
}

/** Connects the phone's token shops with the map server's cash shop. Only one purchase or transfer runs at a time. */
export const MobileShopController = (options: ShopOptions): MobileShopController => new TokenShop(options);
export type MobileShopController = TokenShop;
