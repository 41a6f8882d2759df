import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { onceHandled } from '../../../network/keepAlive';
import { PACKET } from '../../../network/packets/PACKET';
import { CashShop } from '../../../windows/shops/CashShop/CashShop';

const { ZC } = PACKET;

type Opening = PacketOf<typeof ZC.SE_CASHSHOP_OPEN3> & { readonly tab?: number };
type Offer =
    | [kind: 'open', packet: Opening]
    | [kind: 'list', packet: PacketOf<typeof ZC.ACK_SCHEDULER_CASHITEM>]
    | [kind: 'result', packet: PacketOf<typeof ZC.SE_PC_BUY_CASHITEM_RESULT>];

interface ShopController {
    /** Returns true if the controller has handled the packet. */
    packet(...offer: Offer): boolean;
}

let mobileShop: ShopController | undefined;

/** Sets a controller that gets every packet before the window does. The phone's item shop is one. */
export function setMobileShopController(controller: ShopController | undefined): void {
    mobileShop = controller;
}

function onOpen(opening: Opening): void {
    if (mobileShop?.packet('open', opening)) return;
    CashShop.readPoints(opening.cashPoints, opening.kafraPoints, opening.tab);
    CashShop.show();
}

function onResult(packet: PacketOf<typeof ZC.SE_PC_BUY_CASHITEM_RESULT>): void {
    if (mobileShop?.packet('result', packet)) return;
    CashShop.setSuccessCashShopUpdate(packet);
    if (packet.result !== 0) onceHandled(() => CashShop.endRefusedPurchase());
}

export const CashShopHandlers = {
    init(): void {
        hookPackets([
            handle([ZC.SE_CASHSHOP_OPEN, ZC.SE_CASHSHOP_OPEN2, ZC.SE_CASHSHOP_OPEN3], onOpen),
            handle(ZC.ACK_SCHEDULER_CASHITEM, (list) => {
                if (!mobileShop?.packet('list', list)) CashShop.readCashShopItems(list);
            }),
            handle(ZC.SE_PC_BUY_CASHITEM_RESULT, onResult),
        ]);
    },
};
