import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { NetworkManager } from '../../network/NetworkManager';
import { PACKET } from '../../network/packets/PACKET';
import { sendRequest } from '../../network/sendRequest';
import { bag } from '../../player/belongings/bag';
import { Inventory } from '../../windows/items/Inventory/Inventory';
import { Hud } from '../hud/Hud';
import { getSessionIdentity, sayCommand } from '../kit/sayCommand';
import { MobileShopController, type ShopOptions } from './MobileShopController';
import { BattlePass } from './pass/BattlePass';
import { createBattlePassPanel } from './pass/createBattlePassPanel';
import { createVipPurchase } from './pass/createVipPurchase';

const sendToShop: ShopOptions['send'] = (kind, purchase) => {
    const { CZ } = PACKET;
    if (kind === 'open') sendRequest(CZ.SE_CASHSHOP_OPEN1);
    else if (kind === 'close') sendRequest(CZ.CASH_SHOP_CLOSE);
    else if (purchase) sendRequest(CZ.SE_PC_BUY_CASHITEM_LIST, { item_list: [purchase] });
};

/**
 * The bag and the inventory window. The window is looked up at each use, since its layout can change with each login.
 */
const inventory = {
    get list(): readonly ItemEntry[] {
        return bag.carried.entries;
    },
    useItem: (item: ItemEntry) => Inventory.getUI()?.useItem(item),
};

function createServices() {
    const { command } = Hud;
    const identity = getSessionIdentity;
    // Unlike the other services, the shop sends commands during a game dialog too, since a transfer's next step can't
    // wait.
    const shop = MobileShopController({ send: sendToShop, command: sayCommand, identity });
    NetworkManager.onResumed(() => shop.reconnect());
    const vipPurchase = createVipPurchase({ channel: shop, inventory, command, identity });
    const pass = new BattlePass({ command, identity });
    return { shop, vipPurchase, pass, battlePass: createBattlePassPanel(pass, vipPurchase) };
}

let services: ReturnType<typeof createServices> | undefined;
const getServices = () => (services ??= createServices());

/**
 * The services that use tokens. They exist as long as the page, so that a purchase goes on when its panel or map
 * closes.
 */
export const TokenServices = {
    get shop() {
        return getServices().shop;
    },

    get vipPurchase() {
        return getServices().vipPurchase;
    },

    get pass() {
        return getServices().pass;
    },

    /** The panel of the monthly pass. */
    get battlePass() {
        return getServices().battlePass;
    },
};
