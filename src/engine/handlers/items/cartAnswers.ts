import { getPlayer } from '../../../entities/getPlayer';
import { handle, type PacketHook } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { cart } from '../../../player/belongings/cart';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { ChangeCart } from '../../../windows/events/carts/ChangeCart';
import { CartItems } from '../../../windows/items/CartItems/CartItems';
import { getRecords, toEntry } from './itemLists';

const { ZC } = PACKET;
/** Messages by result: too heavy, too many. */
const REFUSALS: readonly number[] = [220, 221];

/** Closes the cart's windows when the player no longer has a cart. */
export function followOwnCart(): void {
    CartItems.followCart();
    if (!getPlayer()?.hasCart) ChangeCart.hide();
}

function loseCart(): void {
    const player = getPlayer();
    if (player) player.hasCart = false;
    followOwnCart();
}

export const listCartHooks = (): PacketHook[] => [
    handle(
        [
            ZC.CART_NORMAL_ITEMLIST3,
            ZC.CART_NORMAL_ITEMLIST4,
            ZC.CART_EQUIPMENT_ITEMLIST3,
            ZC.CART_EQUIPMENT_ITEMLIST4,
            ZC.CART_EQUIPMENT_ITEMLIST5,
        ],
        (packet) => cart.setItems(getRecords(packet)),
    ),
    handle(ZC.NOTIFY_CARTITEM_COUNTINFO, ({ curCount, maxCount, curWeight, maxWeight }) =>
        cart.setLoad({ count: curCount, countLimit: maxCount, weight: curWeight, weightLimit: maxWeight }),
    ),
    handle(ZC.CARTOFF, loseCart),
    handle(ZC.DELETE_ITEM_FROM_CART, ({ index, count }) => cart.items.take(index, count)),
    handle([ZC.ADD_ITEM_TO_CART, ZC.ADD_ITEM_TO_CART2, ZC.ADD_ITEM_TO_CART3, ZC.ADD_ITEM_TO_CART4], (item) =>
        cart.add(toEntry(item)),
    ),
    handle(ZC.ACK_ADDITEM_TO_CART, ({ result }) => {
        if (result in REFUSALS) addChatMessage(REFUSALS[result], ChatType.ERROR, { filter: ChatFilter.ITEM });
    }),
];
