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

/** Asked at each use, since the window's layout is chosen anew for each login. */
const inventory = {
    get list(): readonly ItemEntry[] {
        return bag.carried.entries;
    },
    useItem: (item: ItemEntry) => Inventory.getUI()?.useItem(item),
};

function createServices() {
    const { command } = Hud;
    const identity = getSessionIdentity;
    // The shop speaks during a game dialog too: a transfer's next step can't wait for it to close.
    const shop = MobileShopController({ send: sendToShop, command: sayCommand, identity });
    NetworkManager.onResumed(() => shop.reconnect());
    const vipPurchase = createVipPurchase({ channel: shop, inventory, command, identity });
    const pass = new BattlePass({ command, identity });
    return { shop, vipPurchase, pass, battlePass: createBattlePassPanel(pass, vipPurchase) };
}

let services: ReturnType<typeof createServices> | undefined;
const getServices = () => (services ??= createServices());

/** What has to do with tokens. It lasts as long as the page, so that a purchase outlives its panel and its map. */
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

    /** The pass's panel. */
    get battlePass() {
        return getServices().battlePass;
    },
};
