import { EntityManager } from '../../../entities/EntityManager';
import { handle, type PacketHook, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { findPlainest } from '../../../player/belongings/findPlainest';
import type { StoreEntry } from '../../../windows/shops/NpcStore/Basket';
import { NpcStore } from '../../../windows/shops/NpcStore/NpcStore';
import type { ListedItem } from '../../../windows/shops/NpcStore/readOffers';
import { StoreType } from '../../../windows/shops/NpcStore/storeTypes';

const { CZ, ZC } = PACKET;

const NO_INVENTORY_INDEX = -1;

type Submit = (basket: StoreEntry[]) => void;

/** Copies the grade of each item to `enchantgrade`, where item names and icons look for it. */
export const withGrades = <Item extends object>(items: readonly (Item & { grade?: number })[]): Item[] =>
    items.map((item) => ({ ...item, enchantgrade: item.grade }));

/** Closes the shop's window without telling the server, which has closed the shop already or will do so itself. */
export function removeStoreSilently(): void {
    NpcStore.setClosePacketSent(true);
    NpcStore.hide();
}

function open(type: StoreType, itemList: readonly ListedItem[], submit: Submit): void {
    NpcStore.show();
    NpcStore.setType(type);
    NpcStore.setList(itemList);
    NpcStore.onSubmit = submit;
}

function openPlayerShop(type: StoreType, ownerId: number, itemList: readonly ListedItem[], submit: Submit): void {
    open(type, itemList, (basket) => {
        removeStoreSilently();
        submit(basket);
    });
    NpcStore.setOwnerName(EntityManager.get(ownerId)?.display.name ?? '');
}

const openWith =
    (type: StoreType, submit: Submit) =>
    ({ itemList }: { readonly itemList: readonly ListedItem[] }) =>
        open(type, itemList, submit);

const listOf = <Field extends keyof StoreEntry>(basket: readonly StoreEntry[], ...fields: Field[]) =>
    basket.map((entry) => Object.fromEntries(fields.map((field) => [field, entry[field]])) as Pick<StoreEntry, Field>);

const buy: Submit = (basket) => sendRequest(CZ.PC_PURCHASE_ITEMLIST, { itemList: listOf(basket, 'ITID', 'count') });
const sell: Submit = (basket) => sendRequest(CZ.PC_SELL_ITEMLIST, { itemList: listOf(basket, 'index', 'count') });

const toOrder = ({ ITID, count }: StoreEntry) => ({ itemId: ITID, amount: count });
const toBarterOrder = (entry: StoreEntry) => ({ ...toOrder(entry), shopIndex: entry.index });

const buyAtMarket: Submit = (basket) => sendRequest(CZ.NPC_MARKET_PURCHASE, { itemList: basket.map(toOrder) });

const barter: Submit = (basket) => {
    const itemList = basket.map((entry) => {
        const { currencyITID = 0, currencyamount = 0, count } = entry;
        const payment = findPlainest(currencyITID, currencyamount * count);
        return { ...toBarterOrder(entry), invIndex: payment?.index ?? NO_INVENTORY_INDEX };
    });
    sendRequest(CZ.NPC_BARTER_MARKET_PURCHASE, { itemList });
};

const barterExtended: Submit = (basket) =>
    sendRequest(CZ.NPC_EXPANDED_BARTER_MARKET_PURCHASE, { itemList: basket.map(toBarterOrder) });

function onPointShop({ itemList, KafraPoint }: PacketOf<typeof ZC.PC_CASH_POINT_ITEMLIST>): void {
    open(StoreType.CASH_SHOP, itemList, (basket) => {
        const list = basket.map(({ ITID, count, price = 0, discountprice }) => ({
            ITID,
            count,
            price: discountprice || price,
        }));
        sendRequest(CZ.PC_BUY_CASH_POINT_ITEM, { kafrapts: 0, list });
    });
    NpcStore.setPoints(KafraPoint);
}

function onFirstVendingStore({ AID, itemList }: PacketOf<typeof ZC.PC_PURCHASE_ITEMLIST_FROMMC>): void {
    openPlayerShop(StoreType.VENDING_STORE, AID, itemList, (basket) =>
        sendRequest(CZ.PC_PURCHASE_ITEMLIST_FROMMC, { AID, itemList: listOf(basket, 'index', 'count') }),
    );
}

function onVendingStore({ AID, UniqueID, itemList }: PacketOf<typeof ZC.PC_PURCHASE_ITEMLIST_FROMMC2>): void {
    openPlayerShop(StoreType.VENDING_STORE, AID, withGrades(itemList), (basket) =>
        sendRequest(CZ.PC_PURCHASE_ITEMLIST_FROMMC2, { AID, UniqueID, itemList: listOf(basket, 'index', 'count') }),
    );
}

function onBuyingStore({ AID, UniqueID, limitZeny, itemList }: PacketOf<typeof ZC.ACK_ITEMLIST_BUYING_STORE>): void {
    openPlayerShop(StoreType.BUYING_STORE, AID, itemList, (basket) =>
        sendRequest(CZ.REQ_TRADE_BUYING_STORE, { AID, UniqueID, itemList: listOf(basket, 'index', 'ITID', 'count') }),
    );
    NpcStore.setPriceLimit(limitZeny);
}

/**
 * Handles the packets with a shop's goods. Each kind of shop opens the same window, but sends a request of its own when
 * the player confirms the basket.
 */
export const listStoreOpeners = (): PacketHook[] => [
    handle(ZC.PC_CASH_POINT_ITEMLIST, onPointShop),
    handle([ZC.PC_PURCHASE_ITEMLIST, ZC.PC_PURCHASE_ITEMLIST2], openWith(StoreType.BUY, buy)),
    handle(ZC.PC_SELL_ITEMLIST, openWith(StoreType.SELL, sell)),
    handle(ZC.PC_PURCHASE_ITEMLIST_FROMMC, onFirstVendingStore),
    handle([ZC.PC_PURCHASE_ITEMLIST_FROMMC2, ZC.PC_PURCHASE_ITEMLIST_FROMMC3], onVendingStore),
    handle(ZC.ACK_ITEMLIST_BUYING_STORE, onBuyingStore),
    handle(ZC.NPC_MARKET_OPEN2, openWith(StoreType.MARKETSHOP, buyAtMarket)),
    handle(ZC.NPC_BARTER_MARKET_ITEMINFO, openWith(StoreType.BARTER_MARKET, barter)),
    handle(ZC.NPC_EXPANDED_BARTER_MARKET_ITEMINFO, openWith(StoreType.BARTER_MARKET_EXTENDED, barterExtended)),
];
