import { MOST_AT_ONCE, type ShopState } from '../MobileShopController';

/** A limited item, which can't be bought until the server has told how many are left. */
const NEEDS_STOCK_ITEM_ID = 62130;

/** The item that the player has chosen, at the price of that moment. */
export interface ShopOrder {
    readonly itemId: number;
    readonly price: number;
    readonly quantity: number;
}

export function canChoose({ busy, ready, stock }: ShopState, itemId: number): boolean {
    const isInStock = stock[itemId] ? stock[itemId].remaining > 0 : itemId !== NEEDS_STOCK_ITEM_ID;
    return ready && !busy && isInStock;
}

export function reviewOrder(shop: ShopState, { itemId, price, quantity }: ShopOrder) {
    const most = Math.min(shop.stock[itemId]?.remaining ?? MOST_AT_ONCE, Math.floor(MOST_AT_ONCE / price));
    const total = Number.isSafeInteger(quantity) && quantity >= 1 ? quantity * price : undefined;
    const isListed = shop.items.some((item) => item.itemId === itemId && item.price === price);
    // Tokens can only be transferred for an order that can be bought afterwards.
    const isSound = total !== undefined && quantity <= most && isListed && canChoose(shop, itemId);
    const shortfall = Math.max((total ?? 0) - (shop.carried ?? 0), 0);
    return {
        most,
        total,
        shortfall,
        canConfirm: isSound && shortfall === 0,
        canTransfer: isSound && shortfall > 0 && shortfall <= (shop.wallet ?? 0),
    };
}
