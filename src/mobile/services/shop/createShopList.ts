/*
 * Builds the item cards and updates them in place. The list's `draw` walks the shop's items in
 * order, takes the card kept for each item id or creates it, fills it, and moves it only if
 * another element stands at its place. A card remembers the item it drew last, so its button hands
 * the current price to `choose`.
 */
import { createButton, createElement } from '../../../ui/kit/createElement';
import { showIcon } from '../../kit/showIcon';
import { setText } from '../../kit/writeChanges';
import { makeSwipeSurface } from '../../restyle/swipeScroll';
import { describeItem } from '../describeItem';
import type { ShopItem, ShopState } from '../MobileShopController';
import { ServiceSettings } from '../ServiceSettings';
import { canChoose } from './shopRules';

/** Creates an item's picture from the web site, or from the game if the web site has none. */
function createPicture(itemId: number): HTMLImageElement {
    const { webOrigin } = ServiceSettings;
    const image = createElement('img', { attributes: { loading: 'lazy' } });
    const showOwn = () => showIcon(image, describeItem(itemId).icon);
    // At most one error is handled, so a game icon that fails as well can't start this over
    // endlessly.
    image.addEventListener('error', showOwn, { once: true });
    if (webOrigin) image.src = `${webOrigin}/hearthvale-market/api/icon/${itemId}`;
    else showOwn();
    return image;
}

function createCard(itemId: number, choose: (item: ShopItem) => void) {
    let shown: ShopItem | undefined;
    const [name, price, stock] = [createElement('strong'), createElement('span'), createElement('span')];
    const buy = createButton('', () => shown && choose(shown));
    const element = createElement(
        'div',
        { className: 'hvl-shop-card', data: { itemId } },
        createPicture(itemId),
        name,
        createElement('div', {}, price, stock),
        buy,
    );

    function draw(shop: ShopState, item: ShopItem, label: string): void {
        // Without a stock entry the line stays empty. With 0 of 5 left it reads "0/5", and the
        // button says "Sold out".
        const left = shop.stock[itemId];
        shown = item;
        setText(name, label);
        setText(price, `${item.price.toLocaleString()} Tokens`);
        setText(stock, left ? `${left.remaining}/${left.limit}` : '');
        setText(buy, left?.remaining === 0 ? 'Sold out' : 'Buy');
        buy.disabled = !canChoose(shop, itemId);
    }
    return { element, draw };
}

/**
 * Creates the list of the shop's items. Its cards are kept, so that a reply changes neither focus nor scroll position.
 */
export function createShopList(nameOf: (itemId: number) => string, choose: (item: ShopItem) => void) {
    // Cards of items that left the shop stay here and are used again if the item returns.
    const cards = new Map<number, ReturnType<typeof createCard>>();
    const element = createElement('div', { className: 'hvl-shop-list' });
    makeSwipeSurface(element, { allowButtons: true });

    function draw(shop: ShopState): void {
        for (const [place, item] of shop.items.entries()) {
            const card = cards.get(item.itemId) ?? createCard(item.itemId, choose);
            // Null past the last card, in which case `insertBefore` appends.
            const standing = element.children.item(place);
            cards.set(item.itemId, card);
            card.draw(shop, item, nameOf(item.itemId));
            if (standing !== card.element) element.insertBefore(card.element, standing);
        }
        // Cards that are no longer listed have been pushed to the end by now. If A, B, C becomes
        // B, C, the loop leaves B, C, A, and A is removed here.
        while (element.childElementCount > shop.items.length) element.lastElementChild?.remove();
    }
    return { element, draw };
}
