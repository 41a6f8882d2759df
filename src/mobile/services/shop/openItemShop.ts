/*
 * Opens the shop dialog and joins the controller's state, the web site's catalogue and the two
 * views, list and review. Each new state goes to `follow`, which stores it and redraws; the review
 * calls the same `draw` when its item or quantity changes. The list is hidden while an item is
 * chosen. The catalogue comes later and only causes another redraw, so the game's own item names
 * serve until then.
 */
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { installSheet } from '../../kit/installSheet';
import { setHidden, setText } from '../../kit/writeChanges';
import { describeItem } from '../describeItem';
import { INVITATION, type ShopState } from '../MobileShopController';
import { ServiceSettings } from '../ServiceSettings';
import { TokenServices } from '../TokenServices';
import { createShopList } from './createShopList';
import styles from './itemShop.css?raw';
import { type Catalogue, loadCatalogue } from './loadCatalogue';
import { ShopReview } from './ShopReview';

const REFRESH = 'Refresh shop';

/**
 * An unknown balance appears as a dash, which keeps it apart from a real 0.
 */
const formatTokens = (tokens: number | null) => tokens?.toLocaleString() ?? '—';
const describeBalances = ({ wallet, carried }: ShopState) =>
    `Hearthvale Token credit: Wallet ${formatTokens(wallet)} · Carried ${formatTokens(carried)}`;

/** Opens the dialog in which items are bought with tokens, and returns its panel. */
export function openItemShop(channel = TokenServices.shop): HTMLElement {
    let shop: ShopState | undefined;
    let catalogue: Catalogue = new Map();
    const productOf = (itemId: number) => {
        const product = catalogue.get(itemId);
        // `||` also replaces an empty name, which the catalogue can contain after trimming. The
        // limit is kept in that case.
        return { ...product, name: product?.name || describeItem(itemId).name };
    };
    const balances = createElement('p', { className: 'hvl-shop-balances' });
    const status = createElement('p', { className: 'hvl-shop-status', role: 'status' });
    const refresh = createButton('↻', () => channel.open(), {
        className: 'hvl-shop-refresh',
        label: REFRESH,
        title: REFRESH,
    });
    const review = new ShopReview(channel, draw);
    const list = createShopList(
        (itemId) => productOf(itemId).name,
        (item) => review.choose(item),
    );

    function draw(): void {
        // The catalogue may arrive before the first state or after the dialog was closed. Testing
        // `shop` first also keeps `panel` from being read before it is assigned.
        if (!shop || !panel.isConnected) return;
        setText(balances, describeBalances(shop));
        setText(status, shop.message === INVITATION ? '' : shop.message);
        refresh.disabled = shop.busy;
        setHidden(list.element, review.order !== undefined);
        list.draw(shop);
        review.draw(shop, productOf);
    }

    function follow(next: ShopState): void {
        // A new receipt shows that the item was bought. The shop's message can't, since it stays while the player
        // chooses the next item.
        const isBought = next.receipt !== shop?.receipt && next.receipt?.kind === 'buy' && next.receipt.success;
        // Stored after the receipts are compared but before `choose`, because `choose` redraws at
        // once and `draw` reads `shop`.
        shop = next;
        if (isBought) review.choose(undefined);
        else draw();
    }

    async function addCatalogue(origin: string): Promise<void> {
        catalogue = await loadCatalogue(origin);
        draw();
    }

    installSheet(Hud.root, 'hvl-item-shop-style', styles);
    const panel = Hud.openDialog('Item Shop');
    panel.classList.add('hvl-item-shop');
    panel.querySelector('p')?.remove();
    panel.querySelector('.touch-close')?.before(refresh);
    panel.append(balances, status, list.element, review.element, review.actions);
    // Both are registered before `open`, so closing the dialog early still closes the channel, and
    // `follow` is already listening when the shop answers.
    Hud.dialogs.whileOpen.add(() => channel.close());
    Hud.dialogs.whileOpen.add(channel.subscribe(follow));
    channel.open();
    // Nothing waits for this: `loadCatalogue` turns its failures into an empty catalogue.
    if (ServiceSettings.webOrigin) void addCatalogue(ServiceSettings.webOrigin);
    return panel;
}
