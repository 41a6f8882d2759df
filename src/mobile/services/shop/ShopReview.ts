/*
 * Shows one chosen shop item and turns the two payment buttons into calls on the shop controller.
 * `choose` stores the item, resets the quantity and calls the owner's `redraw`, which has to come
 * back to `draw` with the current state. `draw` lets `reviewOrder` work out total, maximum and
 * shortfall and puts them into the elements. The order itself isn't stored: the getter builds it
 * from the item and the input field whenever it is read.
 */
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { setHidden, setText } from '../../kit/writeChanges';
import { makeSwipeSurface } from '../../restyle/swipeScroll';
import { createPaymentButton } from '../createPaymentButton';
import { describeItem } from '../describeItem';
import type { MobileShopController, ShopItem, ShopState } from '../MobileShopController';
import type { CatalogueProduct } from './loadCatalogue';
import { reviewOrder, type ShopOrder } from './shopRules';

const describeLimit = (limit: number) =>
    `Lifetime account limit: ${limit}. Previous website and in-game purchases count toward this limit.`;

/** Shows the chosen item with its quantity, and the buttons that buy it or transfer tokens. */
export class ShopReview {
    readonly element = createElement('section', { className: 'hvl-shop-review' });
    /**
     * Not a child of `element`, so the owner has to place it too. `draw` hides and shows both
     * together.
     */
    readonly actions = createElement('div', { className: 'hvl-shop-actions' });
    private readonly name = createElement('strong');
    private readonly description = createElement('p', { className: 'hvl-shop-description' });
    private readonly limit = createElement('p');
    private readonly quantity = createElement('input', {
        attributes: { type: 'number', min: 1, step: 1, inputmode: 'numeric' },
    });
    private readonly total = createElement('span', { className: 'hvl-shop-total' });
    private readonly transfer: HTMLButtonElement;
    private readonly confirm: HTMLButtonElement;
    private readonly back = createButton('Back to items', () => this.choose(undefined));
    private readonly redraw: () => void;
    /**
     * Keeps the price of the moment of choosing. If the shop lists another price later,
     * `reviewOrder` allows neither payment.
     */
    private item: ShopItem | undefined;
    /**
     * The amount that the transfer button sends, as of the last `draw`. The input listener redraws
     * on each edit, so it follows the typed quantity.
     */
    private shortfall = 0;

    constructor(channel: MobileShopController, redraw: () => void) {
        // The shop refuses an order from these buttons only if another panel has closed it meanwhile. So it is opened
        // again.
        const pay = (send: (order: ShopOrder) => boolean) => () => {
            // The order is read at the press, so it has the quantity that is in the field then.
            if (this.order && !Hud.blocked() && !send(this.order)) channel.open();
        };
        const buy = pay(({ itemId, quantity, price }) => channel.buy(itemId, quantity, price));
        const withdraw = pay(() => channel.withdraw(this.shortfall));
        const field = createElement('label', { text: 'Quantity ' }, this.quantity);
        const row = createElement('div', { className: 'hvl-shop-quantity' }, field, this.total);
        this.redraw = redraw;
        this.confirm = createPaymentButton('Confirm purchase', buy);
        this.transfer = createPaymentButton('', withdraw, { className: 'hvl-shop-transfer' });
        row.append(this.transfer);
        this.element.append(this.name, this.description, this.limit, row);
        this.actions.append(this.confirm, this.back);
        this.quantity.addEventListener('input', redraw);
        makeSwipeSurface(this.element);
    }

    get order(): ShopOrder | undefined {
        // An empty field gives NaN. The order still exists, so the review stays visible, but it
        // has no total and can't be paid.
        return this.item && { ...this.item, quantity: this.quantity.valueAsNumber };
    }

    choose(item: ShopItem | undefined): void {
        this.item = item;
        // Setting the value by script fires no `input` event, so the redraw is requested here.
        this.quantity.value = '1';
        this.redraw();
        this.element.scrollTop = 0;
    }

    draw(shop: ShopState, productOf: (itemId: number) => CatalogueProduct): void {
        const { order } = this;
        setHidden(this.element, !order);
        setHidden(this.actions, !order);
        if (!order) return;
        const { name, lifetimeLimit } = productOf(order.itemId);
        // At price 100, quantity 3 and 20 carried tokens, the total is 300 and the shortfall 280.
        // Confirming stays disabled until those 280 are transferred.
        const { most, total, shortfall, canConfirm, canTransfer } = reviewOrder(shop, order);
        this.shortfall = shortfall;
        setText(this.name, name);
        setText(this.description, describeItem(order.itemId).description || 'Item details are unavailable.');
        setText(this.limit, lifetimeLimit ? describeLimit(lifetimeLimit) : '');
        setText(this.total, total === undefined ? 'Total: —' : `Total: ${total.toLocaleString()} Tokens`);
        setText(this.transfer, `Transfer ${shortfall.toLocaleString()} wallet tokens`);
        setHidden(this.transfer, shortfall === 0);
        // The browser doesn't stop a player from typing more than `max`. `reviewOrder` compares
        // the quantity with `most` again.
        this.quantity.max = String(most);
        this.quantity.disabled = this.back.disabled = shop.busy;
        this.transfer.disabled = !canTransfer;
        this.confirm.disabled = !canConfirm;
    }
}
