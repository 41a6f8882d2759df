import type { BasketRules } from './Basket';
import {
    createBarterRow,
    createDealerRow,
    createExtendedBarterRow,
    createSaleRow,
    createVendorRow,
    createWantedRow,
    type RowPainter,
} from './storeRows';

export const StoreType = {
    BUY: 0,
    SELL: 1,
    VENDING_STORE: 2,
    BUYING_STORE: 3,
    MARKETSHOP: 4,
    BARTER_MARKET: 5,
    BARTER_MARKET_EXTENDED: 6,
    CASH_SHOP: 7,
} as const;
export type StoreType = (typeof StoreType)[keyof typeof StoreType];

const MAX_16_BITS = 0x7fff;
const MAX_32_BITS = 0x7fff_ffff;

export interface StoreKind extends BasketRules {
    /** The `data-part` values of the elements that this kind of shop shows. */
    readonly parts: string;
    readonly createRow: RowPainter;
    /** Whether a mouse can move rows only by dragging. */
    readonly needsDrag?: boolean;
    /** Whether the shop stays open after a purchase. */
    readonly isMarket?: boolean;
    readonly closeRequest?:
        | 'NPC_TRADE_QUIT'
        | 'NPC_MARKET_CLOSE'
        | 'NPC_BARTER_MARKET_CLOSE'
        | 'NPC_EXPANDED_BARTER_MARKET_CLOSE';
}

const DEALER = { createRow: createDealerRow, maxAmount: MAX_16_BITS, closeRequest: 'NPC_TRADE_QUIT' } as const;
const MARKET = { maxAmount: MAX_32_BITS, isMarket: true, parts: 'shop offers buy' } as const;
const PURCHASE = { testsZeny: true, takesSinglesOnce: true, needsDrag: true } as const;

export const STORE_KINDS: Readonly<Record<StoreType, StoreKind>> = {
    [StoreType.BUY]: { ...DEALER, ...PURCHASE, parts: 'shop offers buy zeny' },
    [StoreType.SELL]: { ...DEALER, createRow: createSaleRow, parts: 'own offers sell zeny' },
    [StoreType.VENDING_STORE]: {
        ...PURCHASE,
        parts: 'vendor player offers buy zeny',
        createRow: createVendorRow,
        maxAmount: MAX_16_BITS,
    },
    [StoreType.BUYING_STORE]: { parts: 'wanted player sell zeny', createRow: createWantedRow, maxAmount: MAX_16_BITS },
    [StoreType.MARKETSHOP]: {
        ...MARKET,
        parts: 'shop offers buy zeny',
        createRow: createDealerRow,
        testsZeny: true,
        closeRequest: 'NPC_MARKET_CLOSE',
    },
    [StoreType.BARTER_MARKET]: {
        ...MARKET,
        createRow: createBarterRow,
        testsWeight: true,
        closeRequest: 'NPC_BARTER_MARKET_CLOSE',
    },
    [StoreType.BARTER_MARKET_EXTENDED]: {
        ...MARKET,
        createRow: createExtendedBarterRow,
        closeRequest: 'NPC_EXPANDED_BARTER_MARKET_CLOSE',
    },
    [StoreType.CASH_SHOP]: { ...DEALER, parts: 'shop offers buy points' },
};
