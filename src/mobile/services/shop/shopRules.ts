import { MOST_AT_ONCE, type ShopState } from '../MobileShopController';

/** It is limited, so it can't be bought before the server has said how many are left. */
const NEEDS_STOCK_ITEM_ID = 62130;

/** An item under review, at the price of the moment when it was chosen. */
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
    // No tokens are moved for an order that could not be confirmed afterwards.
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
