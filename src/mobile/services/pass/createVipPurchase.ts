/*
 * Runs the purchase of one pass as a chain of phases: check the offer, confirm, check the status
 * again, pay, wait for delivery, use the pass and wait until the server reports VIP. Two inputs
 * drive it: shop states from the channel and status lines given to `consume`. They may arrive in
 * either order, so an offer is evaluated after each of them. A single timer limits waits or spaces
 * out repeated looks, and `enter` stops it at each change of phase. Public methods compare the
 * login first, because a purchase must not carry over to another character.
 */
import { after } from '../../../core/after';
import { Emitter } from '../../../core/Emitter';
import { readServiceReply } from '../../../player/chat/readServiceReply';
import { ServiceCommands } from '../../kit/ServiceCommands';
import type { MobileShopController, ShopReceipt, ShopState } from '../MobileShopController';

export const VIP_PASS_ITEM_ID = 62021;
/**
 * Limits three waits: for the offer, for the status before payment, and for each status question
 * after the pass is used.
 */
const ANSWER_TIMEOUT_MS = 12_000;
/**
 * Fifteen repeats follow the first look. After a purchase the first look comes at 200 ms and the
 * sixteenth and last at 3200 ms.
 */
const DELIVERY = { checks: 15, intervalMs: 200 };
/**
 * Seven repeats follow the first question, so the eighth negative answer ends the automatic wait.
 */
const ACTIVATION = { queries: 7, intervalMs: 500 };

const TEXTS = {
    checking: 'Checking VIP status, price and Hearthvale Tokens…',
    noOffer: 'The server did not return the current VIP offer. Nothing was charged. Try again after reconnecting.',
    isActive: 'VIP is already active.',
    confirm: 'Activate VIP for 30 days, including Battle Pass Premium?',
    validating: 'Checking current VIP status before payment…',
    noStatus: 'VIP status was not confirmed. Nothing was charged.',
    becameActive: 'VIP is already active. Nothing was charged.',
    paying: 'Confirming payment with the server…',
    noTransfer: 'Wallet transfer could not start. Nothing was purchased.',
    offerChanged: 'The price or balance changed. Nothing was purchased. Check again before confirming.',
    otherItem: 'Unexpected shop response. Check your inventory before continuing.',
    activating: 'Payment confirmed. Activating your 30-day VIP Pass…',
    notDelivered: 'Pass purchased. Wait for inventory delivery, then tap Activate VIP Pass. Do not buy again.',
    notActivated:
        'Pass purchased; activation is not confirmed yet. Check VIP status or activate the delivered pass. Do not buy again.',
    complete: 'VIP activated for 30 days. Battle Pass Premium is unlocked.',
};

/** The phases in which the purchase waits for the server. */
export const WAITING_PHASES = ['checking', 'validating', 'paying', 'activating'] as const;
/** The phases in which no step is running, so that the player can cancel. */
export const CANCELLABLE_PHASES = ['confirm', 'insufficient', 'error'] as const;

/** The phases of a purchase. In `activation` the pass is paid for, and the player must activate it by hand. */
export type VipPhase = (typeof WAITING_PHASES | typeof CANCELLABLE_PHASES)[number] | 'idle' | 'activation' | 'complete';

/**
 * The wide parameter type lets a phase be tested against the constant lists, whose own `includes`
 * would accept only their own members.
 */
export const isAmong = (phase: VipPhase, phases: readonly VipPhase[]): boolean => phases.includes(phase);

/**
 * The amounts on which the player decides. The price stays fixed until payment and is sent with
 * the order, but `pay` reads the carried amount again from the latest shop state.
 */
export interface VipQuote {
    readonly price: number;
    readonly carried: number;
    readonly wallet: number;
}

interface VipSnapshot {
    readonly phase: VipPhase;
    /** Whether VIP is active. Undefined until the server has told it. */
    readonly active?: boolean;
    readonly quote?: VipQuote;
    readonly message: string;
}

/**
 * A missing `count` is treated as 0, so such an item doesn't count as a delivered pass.
 */
interface CarriedItem {
    readonly ITID: number;
    readonly count?: number;
}

interface VipOptions<Item extends CarriedItem = CarriedItem> {
    readonly channel: MobileShopController;
    readonly inventory: { readonly list: readonly Item[]; useItem(item: Item): void };
    command(text: string): boolean;
    identity(): string | undefined;
    readonly delay?: typeof after;
}

class VipPurchaseFlow {
    private readonly options: VipOptions;
    private readonly changed = new Emitter<[VipSnapshot]>();
    private state: VipSnapshot = { phase: 'idle', message: '' };
    /**
     * The identity to which the whole state belongs. Undefined while nobody plays.
     */
    private owner: string | undefined;
    /**
     * The number of the latest status question. An answer with another number is swallowed without
     * effect.
     */
    private revision = 0;
    private shop: Readonly<ShopState> | undefined;
    private seenReceiptId = 0;
    /**
     * The kind of receipt that the flow is waiting for. While it is undefined, no receipt moves
     * the purchase on.
     */
    private pending: ShopReceipt['kind'] | undefined;
    /**
     * The number of passes just before the order, so that a pass the player already had isn't
     * mistaken for the delivery.
     */
    private passesBefore = 0;
    private isPassUsed = false;
    /**
     * Counts the looks into the inventory first and the status questions afterwards, so it must go
     * back to 0 between the two.
     */
    private polls = 0;
    /** Stops the timer for the next step. There is only one, so that a repeated answer starts no step twice. */
    private stopTimer: (() => void) | undefined;

    readonly subscribe = this.changed.on;

    constructor(options: VipOptions) {
        this.options = options;
        options.channel.subscribe((shop) => this.followShop(shop));
    }

    snapshot(): VipSnapshot {
        this.checkIdentity();
        return { ...this.state, message: this.shopWarning ?? this.state.message };
    }

    /** Clears everything that belongs to another login or character. False while nobody plays. */
    checkIdentity(): boolean {
        const identity = this.options.identity();
        if (identity !== this.owner) {
            // The owner must be stored before `enter`, which notifies through `snapshot` and so
            // calls this method again. With the old owner still in place, that would recurse
            // without end.
            this.owner = identity;
            this.revision++;
            this.shop = this.pending = undefined;
            this.enter('idle', '', { active: undefined, quote: undefined });
        }
        return identity !== undefined;
    }

    /** Asks the server whether VIP is active. False when the question can't be sent. */
    refresh(): boolean {
        if (!this.checkIdentity() || !this.options.command(ServiceCommands.vipStatus(this.revision + 1))) return false;
        this.revision++;
        return true;
    }

    /** Asks the server for the current offer. */
    check(): void {
        // A new check may replace an offer, an error or a completed purchase. It is refused in
        // `activation`, where a pass is already paid for and a second one could be bought.
        if (this.isIn(...WAITING_PHASES, 'activation') || !this.owner || this.shop?.busy) return;
        // Drops the old shop state, so that the offer is built from one that arrives after this
        // call.
        this.shop = undefined;
        this.enter('checking', TEXTS.checking, { active: undefined, quote: undefined });
        // Must follow `enter`, which would stop the timer again.
        this.schedule(ANSWER_TIMEOUT_MS, () => this.fail(TEXTS.noOffer));
        this.query();
        this.options.channel.open();
    }

    cancel(): void {
        if (this.isIn(...CANCELLABLE_PHASES)) this.leave('');
    }

    confirm(): void {
        if (!this.isIn('confirm') || this.shop?.busy) return;
        // Leaves `confirm` at once, so a second tap finds another phase and does nothing. Payment
        // starts in `readStatus`, when the answer says that VIP is not active.
        this.enter('validating', TEXTS.validating);
        this.schedule(ANSWER_TIMEOUT_MS, () => this.fail(TEXTS.noStatus));
        this.query();
    }

    activate(): void {
        if (!this.isIn('activation')) return;
        // The pass may already be active, if only the answer was lost. So the status is requested too.
        if (this.isPassUsed) this.refresh();
        this.startActivation();
        this.awaitDelivery();
    }

    consume(line: string): boolean {
        const reply = readServiceReply(line);
        if (reply?.kind !== 'vipStatus') return false;
        if (this.checkIdentity() && reply.revision === this.revision) this.readStatus(reply.active);
        return true;
    }

    private get shopWarning(): string | undefined {
        return this.shop?.busy && this.shop.message.includes('not confirmed') ? this.shop.message : undefined;
    }

    private get passes(): CarriedItem[] {
        return this.options.inventory.list.filter(({ ITID, count = 0 }) => ITID === VIP_PASS_ITEM_ID && count > 0);
    }

    private countPasses(): number {
        // Adds up stacks: one of 2 and one of 1 give 3.
        return this.passes.reduce((sum, { count = 0 }) => sum + count, 0);
    }

    private isIn(...phases: VipPhase[]): boolean {
        return this.checkIdentity() && isAmong(this.state.phase, phases);
    }

    /**
     * Asks for the status that the next step depends on. Each question has a number, which its answer repeats. The
     * number goes up even if the question can't be sent, so that no earlier answer matches.
     */
    private query(): void {
        if (!this.refresh()) this.revision++;
    }

    private notify(): void {
        this.changed.emit(this.snapshot());
    }

    /**
     * A field that `rest` leaves out keeps its value, while one given as undefined is cleared.
     */
    private enter(phase: VipPhase, message: string, rest: Partial<VipSnapshot> = {}): void {
        this.stopTimer?.();
        this.state = { ...this.state, ...rest, phase, message };
        this.notify();
    }

    private schedule(delayMs: number, step: () => void): void {
        const { owner, options } = this;
        this.stopTimer?.();
        // The step runs only if the player who started the wait is still the one playing.
        this.stopTimer = (options.delay ?? after)(delayMs, () => {
            if (this.checkIdentity() && this.owner === owner) step();
        });
    }

    private fail(message: string): void {
        // A receipt that comes after the failure then no longer matches and can't continue the
        // purchase.
        this.pending = undefined;
        this.enter('error', message);
    }

    private leave(message: string): void {
        this.options.channel.close();
        this.enter('idle', message, { quote: undefined });
    }

    private readStatus(active: boolean): void {
        // Stored before the branches, because `evaluateOffer` reads it from the state.
        this.state = { ...this.state, active };
        if (this.isIn('validating')) {
            if (active) this.leave(TEXTS.becameActive);
            else this.pay();
        } else if (active && this.isIn('activating', 'activation')) {
            this.enter('complete', TEXTS.complete);
            this.options.command(ServiceCommands.passState);
        } else if (this.isIn('activating') && this.isPassUsed) {
            // A negative answer is normal shortly after use, so the question is repeated. The new
            // timer replaces the one that waited for this answer.
            if (this.polls++ < ACTIVATION.queries) this.schedule(ACTIVATION.intervalMs, () => this.askIfActivated());
            else this.enter('activation', TEXTS.notActivated);
        } else {
            this.evaluateOffer();
            this.notify();
        }
    }

    private evaluateOffer(): void {
        const { shop } = this;
        const { active } = this.state;
        // Waits until both the status and a ready shop are there. A wallet of null counts as not
        // yet known, unlike a wallet of 0. If the pass isn't listed, nothing happens here and the
        // timer ends the check.
        if (!this.isIn('checking') || active === undefined || !shop?.ready || shop.wallet === null) return;
        const price = shop.items.find(({ itemId }) => itemId === VIP_PASS_ITEM_ID)?.price;
        if (active) this.leave(TEXTS.isActive);
        else if (price !== undefined) this.offer({ price, carried: shop.carried ?? 0, wallet: shop.wallet });
    }

    private offer(quote: VipQuote): void {
        const { price, carried, wallet } = quote;
        const lack = `Not enough Hearthvale Tokens. Need ${price}; carried ${carried}, wallet ${wallet}.`;
        // Both amounts count together. With a price of 100, carried 30 and wallet 70 are enough,
        // but wallet 69 is not.
        if (carried + wallet < price) this.enter('insufficient', lack, { quote });
        else this.enter('confirm', TEXTS.confirm, { quote });
    }

    private pay(): void {
        this.enter('paying', TEXTS.paying);
        // Only the missing part is moved. With a price of 100 and 30 carried, 70 are withdrawn,
        // and the purchase follows when that receipt reports success.
        const shortfall = (this.state.quote?.price ?? 0) - (this.shop?.carried ?? 0);
        if (shortfall <= 0) {
            this.buy();
            return;
        }
        // Set before the call, so that a receipt arriving during it is already recognised.
        this.pending = 'withdraw';
        if (!this.options.channel.withdraw(shortfall)) this.fail(TEXTS.noTransfer);
    }

    private buy(): void {
        const { quote } = this.state;
        this.pending = 'buy';
        this.passesBefore = this.countPasses();
        if (!quote || !this.options.channel.buy(VIP_PASS_ITEM_ID, 1, quote.price)) this.fail(TEXTS.offerChanged);
    }

    private followShop(shop: Readonly<ShopState>): void {
        if (!this.checkIdentity()) return;
        const { receipt } = shop;
        // The receipt must be newer than the last one seen and of the awaited kind. After receipt
        // 4, a purchase receipt 5 is taken once, and the same state sent again has no effect.
        const isOwn = receipt && receipt.id > this.seenReceiptId && receipt.kind === this.pending;
        // Read before the shop state is replaced, so that the last line can tell whether the shown
        // warning changed.
        const warning = this.shopWarning;
        this.shop = shop;
        this.seenReceiptId = receipt?.id ?? this.seenReceiptId;
        if (isOwn) this.readReceipt(receipt, shop.message);
        else this.evaluateOffer();
        if (warning !== this.shopWarning) this.notify();
    }

    private readReceipt({ success, kind, itemId }: ShopReceipt, message: string): void {
        // Cleared before the branches, because `buy` sets it again for the second receipt.
        this.pending = undefined;
        if (!success) this.fail(message);
        else if (kind === 'withdraw') this.buy();
        else if (itemId !== VIP_PASS_ITEM_ID) this.fail(TEXTS.otherItem);
        else {
            this.options.channel.close();
            this.startActivation();
            this.schedule(DELIVERY.intervalMs, () => this.awaitDelivery());
        }
    }

    private startActivation(): void {
        this.isPassUsed = false;
        this.polls = 0;
        this.enter('activating', TEXTS.activating);
    }

    private awaitDelivery(): void {
        if (this.countPasses() > this.passesBefore) {
            // Set before the status is asked, since `readStatus` counts negative answers only once
            // the pass is used.
            this.isPassUsed = true;
            this.polls = 0;
            // The list can't be empty here, as the count is above an earlier count of at least 0.
            this.options.inventory.useItem(this.passes[0]);
            this.askIfActivated();
        } else if (this.polls++ < DELIVERY.checks) this.schedule(DELIVERY.intervalMs, () => this.awaitDelivery());
        else this.enter('activation', TEXTS.notDelivered);
    }

    /** Asks whether the pass is active. After some time without an answer, the player can activate it by hand. */
    private askIfActivated(): void {
        const giveUp = () => this.enter('activation', TEXTS.notActivated);
        this.schedule(ANSWER_TIMEOUT_MS, giveUp);
        if (!this.refresh()) giveUp();
    }
}

export type VipPurchase = VipPurchaseFlow;

/**
 * Buys the VIP pass with tokens and uses it. Tokens are spent only after `confirm`, and only once: a time-out repeats
 * nothing.
 */
export const createVipPurchase = <Item extends CarriedItem>(options: VipOptions<Item>): VipPurchase =>
    new VipPurchaseFlow(options);
