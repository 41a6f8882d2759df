import { hasFeature } from '../../../core/state/features';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { NetworkManager } from '../../../network/NetworkManager';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatType } from '../../../player/chat/lineKinds';
import { NpcStore } from '../../../windows/shops/NpcStore/NpcStore';
import { Vending } from '../../../windows/shops/Vending/Vending';
import { type SaleNotice, VendingReport } from '../../../windows/shops/VendingReport/VendingReport';
import { type ShopEntry, VendingShop } from '../../../windows/shops/VendingShop/VendingShop';
import { listStoreOpeners, removeStoreSilently, withGrades } from './storeLists';

const { ZC } = PACKET;

const DEAL_DONE = 54;
const DEAL_FAILED = 57;
const EXCHANGE_DONE = 3555;

/** Messages by result. */
type Results = Readonly<Record<number, number>>;

const PURCHASE_RESULTS: Results = {
    0: DEAL_DONE,
    1: 55,
    2: 56,
    4: 230,
    5: 281,
    7: 1797,
    11: 3554,
    12: EXCHANGE_DONE,
    13: 3557,
    14: 3556,
};
const POINT_RESULTS: Results = { 0: DEAL_DONE, 1: 1227, 2: 1228, 4: 1229, 5: 1230, 6: 1254, 7: 1813 };
const POINT_DEAL_FAILED = 1814;
const BUYING_STORE_RESULTS: Results = { 6: 1742, 7: 1740 };
const BUYING_STORE_NOT_OPENED = 1741;

function tell(messageId = DEAL_FAILED): void {
    const isDone = [DEAL_DONE, EXCHANGE_DONE].includes(messageId);
    addChatMessage(messageId, isDone ? ChatType.BLUE | ChatType.ANSWER : ChatType.ERROR);
}

function onPurchaseResult({ result }: { readonly result: number }): void {
    if (NpcStore.settleDeal()) NpcStore.closeStore();
    else if (NpcStore.settleLeaving()) return;
    tell(PURCHASE_RESULTS[result]);
}

function onSellResult({ result }: PacketOf<typeof ZC.PC_SELL_RESULT>): void {
    if (NpcStore.settleDeal()) removeStoreSilently();
    else if (NpcStore.settleLeaving()) return;
    tell(result === 0 ? DEAL_DONE : DEAL_FAILED);
}

function onPointResult({ KafraPoint, Error: result }: PacketOf<typeof ZC.PC_CASH_POINT_UPDATE>): void {
    if (NpcStore.settleDeal()) NpcStore.leaveMarket();
    tell(POINT_RESULTS[result] ?? POINT_DEAL_FAILED);
    NpcStore.setPoints(KafraPoint);
}

/**
 * Handles a purchase on the market. Servers differ in whether 0 or 1 means success, but after a refusal nothing is
 * listed.
 */
function onMarketResult({ result, itemList }: PacketOf<typeof ZC.NPC_MARKET_PURCHASE_RESULT>): void {
    const isAwaited = NpcStore.settleDeal();
    const isDone = (result === 0 || result === 1) && itemList.length > 0;
    tell(isDone ? DEAL_DONE : DEAL_FAILED);
    if (!isAwaited) return;
    if (isDone) NpcStore.onMarketShopResultUI(itemList);
    // The basket is empty by now, but its total has stayed for the list of what was bought.
    else NpcStore.calculateCost();
}

function showOwnShop(kind: keyof typeof VendingShop.Type, itemList: readonly ShopEntry[]): void {
    VendingShop.show();
    VendingShop.setType(VendingShop.Type[kind]);
    VendingShop.setItems(withGrades(itemList));
}

/**
 * Removes a sold item from the player's shop. The sale is first added to the report, which needs the item's entry in
 * the shop.
 */
function onSale(notice: SaleNotice): void {
    if (hasFeature('vendingReport')) VendingReport.add(notice);
    VendingShop.removeItem(notice.index, notice.count);
}

function onVendingSkill(opening: PacketOf<typeof ZC.OPENSTORE>): void {
    Vending.setType(Vending.Type.VENDING_STORE);
    Vending.onVendingSkill(opening);
}

function onBuyingSkill(opening: PacketOf<typeof ZC.OPEN_BUYING_STORE>): void {
    Vending.setType(Vending.Type.BUYING_STORE);
    Vending.onBuyingSkill(opening);
}

/** The server has closed the player's own shop together with the lost connection. The next map shows what was sold. */
function onResumed(): void {
    if (!VendingShop.isShown) return;
    VendingShop.hide();
    chatLog.add('Your shop has closed, because the connection was lost.', ChatType.ERROR);
}

/** All shops with a list of goods, including the player's own. */
export const StoreHandlers = {
    init(): void {
        NetworkManager.onResumed(onResumed);
        hookPackets([
            ...listStoreOpeners(),
            handle([ZC.PC_PURCHASE_RESULT, ZC.PC_PURCHASE_RESULT_FROMMC], onPurchaseResult),
            handle(ZC.PC_SELL_RESULT, onSellResult),
            handle(ZC.PC_CASH_POINT_UPDATE, onPointResult),
            handle([ZC.NPC_MARKET_PURCHASE_RESULT, ZC.NPC_MARKET_PURCHASE_RESULT2], onMarketResult),
            handle(ZC.FAILED_TRADE_BUYING_STORE_TO_SELLER, ({ Result }) => {
                NpcStore.settleDeal();
                tell(BUYING_STORE_RESULTS[Result]);
            }),

            handle(ZC.OPENSTORE, onVendingSkill),
            handle(ZC.OPEN_BUYING_STORE, onBuyingSkill),
            // Nothing to do: the shop's list tells that it has opened.
            handle(ZC.ACK_OPENSTORE2, () => {}),
            handle(ZC.FAILED_OPEN_BUYING_STORE_TO_BUYER, () => tell(BUYING_STORE_NOT_OPENED)),
            handle([ZC.PC_PURCHASE_MYITEMLIST, ZC.PC_PURCHASE_MYITEMLIST2], ({ itemList }) =>
                showOwnShop('VENDING_LIST', itemList),
            ),
            handle(ZC.MYITEMLIST_BUYING_STORE, ({ itemList }) => showOwnShop('BUYING_LIST', itemList)),
            handle([ZC.DELETEITEM_FROM_MCSTORE, ZC.DELETEITEM_FROM_MCSTORE2], onSale),
        ]);
    },
};
