import { after } from '../../core/after';
import { groupThousands } from '../../core/text/formatText';
import type { BareItem } from '../../db/lookups/items/ItemEntry';
import { getResourceName } from '../../db/lookups/items/itemInfo';
import { createElement } from '../../ui/kit/createElement';
import { ItemObtain } from '../../windows/items/ItemObtain/ItemObtain';
import { installSheet } from '../kit/installSheet';
import { getPlainItemName, showIcon } from '../kit/showIcon';
import styles from './pickupNotices.css?raw';

const LIFE_MS = 5200;
const MAX_VISIBLE = 4;

/** The shown cards, oldest first, each with the way to stop its timer. */
const cards = new Map<HTMLElement, () => void>();
let stack: HTMLElement | undefined;

function createStack(): HTMLElement {
    const section = createElement('section', {
        className: 'wo-item-notifications',
        label: 'Items obtained',
        attributes: { 'aria-live': 'polite', 'aria-relevant': 'additions' },
    });
    const root = ItemObtain.query('#ItemObtain').getRootNode() as ShadowRoot;
    installSheet(root, 'wo-item-notification-style', styles);
    return root.appendChild(section);
}

function createCard(item: BareItem): HTMLElement {
    const image = createElement('img');
    showIcon(image, getResourceName(item));
    const name = getPlainItemName(item, { showItemSlots: false, showItemOptions: false });
    const count = Math.max(1, Number(item.count) || 1);
    const card = createElement(
        'article',
        { className: 'wo-item-notification is-new' },
        createElement('div', { className: 'wo-item-icon' }, image),
        createElement(
            'div',
            { className: 'wo-item-description' },
            createElement('small', { text: '✓ Item obtained' }),
            createElement('strong', { text: name }),
        ),
        createElement('span', { className: 'wo-item-count', text: `+${groupThousands(count)}` }),
    );
    // The window is added to the page again at every pick-up. Cards that are still `is-new` would then repeat their
    // animation.
    card.addEventListener('animationend', () => card.classList.remove('is-new'));
    return card;
}

function removeCard(card: HTMLElement): void {
    cards.get(card)?.();
    cards.delete(card);
    card.remove();
}

function addCard(item: BareItem): boolean {
    stack ??= createStack();
    const card = createCard(item);
    stack.prepend(card);
    const expire = () => {
        removeCard(card);
        if (cards.size === 0) ItemObtain.hide();
    };
    cards.set(card, after(LIFE_MS, expire));
    const [oldest] = cards.keys();
    if (cards.size > MAX_VISIBLE) removeCard(oldest);
    return true;
}

/** Shows pick-ups as a short stack of cards, in place of the window's one line. */
export function installMobilePickupNotifications(): void {
    if (ItemObtain.presenter === addCard) return;
    ItemObtain.presenter = addCard;
    ItemObtain.onHidden(() => {
        for (const card of cards.keys()) removeCard(card);
    });
}
