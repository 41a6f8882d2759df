import { MapControl } from '../../controls/map/MapControl';
import { Session } from '../../core/state/Session';
import type { ItemEntry } from '../../db/lookups/items/ItemEntry';
import { bag } from '../../player/belongings/bag';
import { listDropObstacles } from '../../player/belongings/listDropObstacles';
import { createButton, createElement } from '../../ui/kit/createElement';
import { onSinglePress, SLOW_SECOND_TAP_MS } from '../../ui/kit/onSinglePress';
import { Equipment } from '../../windows/items/Equipment/Equipment';
import { coverSecondPress } from '../hud/coverSecondPress';
import { Hud } from '../hud/Hud';
import { getPlainItemName } from '../kit/showIcon';
import { itemCount, itemIdentityKey } from '../slots/slotEntries';
import { createItemChoice } from './createItemChoice';

const MAX_QUANTITY = 32_767;

/** Finds why the player can't drop anything now, or not this item. */
function findObstacle(item?: ItemEntry): string | undefined {
    const isBlocked = !Session.Playing || !Session.Entity || Hud.blocked();
    return listDropObstacles({ isBlocked, isEquipmentShown: Equipment.isShown, item }).at(0)?.reason;
}

/**
 * The chosen item as it was when the player chose it. The inventory may change meanwhile, so every step compares the
 * two.
 */
class DropChoice {
    readonly entry: ItemEntry;
    private readonly snapshot: readonly unknown[];

    constructor(entry: ItemEntry) {
        this.entry = entry;
        this.snapshot = this.describe(entry);
    }

    findReason(quantity: number): string | undefined {
        const { entry } = this;
        const general = findObstacle();
        if (general) return general;
        const now = this.describe(bag.carried.get(entry.index));
        if (now.some((value, at) => value !== this.snapshot[at]))
            return 'Your inventory changed. Choose the item again.';
        const isCarried = Number.isInteger(quantity) && quantity >= 1 && quantity <= getLimit(entry);
        return findObstacle(entry) ?? (isCarried ? undefined : 'Enter a whole quantity within the amount you carry.');
    }

    private describe(entry: ItemEntry | undefined): readonly unknown[] {
        return [entry, entry && itemIdentityKey(entry), Session.Entity, Session.GID, Session.ServerName];
    }
}

const getName = (entry: ItemEntry) => getPlainItemName(entry, { showAllCards: true });

const getLimit = (entry: ItemEntry) => Math.min(itemCount(entry), MAX_QUANTITY);

function createDropButton(text: string, choice: DropChoice, getQuantity: () => number, status: HTMLElement) {
    const drop = () => {
        // The first request closes the panel, so a second press finds its button gone.
        if (!button.isConnected) return;
        const quantity = getQuantity();
        const reason = choice.findReason(quantity);
        button.disabled = true;
        status.textContent = reason ?? '';
        if (reason) {
            status.scrollIntoView({ block: 'nearest' });
            return;
        }
        Hud.closeDialog();
        MapControl.onRequestDropItem(choice.entry.index, quantity);
        Hud.message('Drop requested. Check your inventory and the ground; some items or maps do not allow dropping.');
    };
    const button = createElement('button', { text, className: 'touch-drop-confirm' });
    // The second tap of a double tap is ignored: this button may appear where the player has just tapped the item.
    onSinglePress(button, drop);
    return button;
}

/** Opens a dialog whose drop button may appear in the place of the item that was tapped. */
function openDropDialog(title: string, text: string): HTMLElement {
    const panel = Hud.openDialog(title, text);
    coverSecondPress(SLOW_SECOND_TAP_MS);
    return panel;
}

function confirmDrop(choice: DropChoice, quantity: number): void {
    const text = `Drop ${quantity} × ${getName(choice.entry)} onto the ground? Other players may pick it up.`;
    const status = createElement('p', { role: 'status' });
    openDropDialog('Confirm drop', text).append(
        status,
        createDropButton(`Drop ${quantity}`, choice, () => quantity, status),
        createButton('Cancel', Hud.closeDialog),
    );
}

function askQuantity(entry: ItemEntry): void {
    const choice = new DropChoice(entry);
    const refusal = choice.findReason(1);
    if (refusal) {
        Hud.message(refusal);
        return;
    }
    const advice = 'Choose a quantity, or use Max and Drop to drop this stack immediately.';
    const panel = openDropDialog('Drop item', `${getName(entry)} · Carrying ${itemCount(entry)}. ${advice}`);
    const field = createElement('input', {
        label: 'Drop quantity',
        attributes: { type: 'number', inputmode: 'numeric', min: 1, max: getLimit(entry), step: 1, value: 1 },
    });
    const status = createElement('p', { role: 'status' });
    const review = () => {
        const reason = choice.findReason(field.valueAsNumber);
        if (!reason) return confirmDrop(choice, field.valueAsNumber);
        status.textContent = reason;
        status.scrollIntoView({ block: 'nearest' });
    };
    const actions = createElement(
        'div',
        { className: 'touch-drop-actions' },
        createButton('Review drop', review),
        createDropButton('Max and Drop', choice, () => itemCount(entry), status),
        createButton('Back to items', showItems),
    );
    panel.append(createElement('label', { className: 'touch-drop-quantity' }, 'Quantity', field), status, actions);
}

function showItems(): void {
    if (!Session.Playing || Hud.blocked()) return;
    const advice = 'Select an item. Review a quantity, or use Max and Drop to drop its full stack immediately.';
    const panel = Hud.openDialog('Drop items', advice);
    const reason = findObstacle();
    const rows = bag.carried.entries
        .filter((entry) => itemCount(entry) > 0)
        .map((entry) => {
            const note = entry.equipped ? 'Equipped' : `×${itemCount(entry)}`;
            const name = getName(entry);
            const button = createItemChoice(entry, note, () => panel.isConnected && askQuantity(entry), name);
            button.dataset.inventoryIndex = String(entry.index);
            button.disabled = findObstacle(entry) !== undefined;
            return { button, name: name.toLowerCase() };
        });
    const search = createElement('input', {
        label: 'Search inventory',
        attributes: { type: 'search', placeholder: 'Search inventory' },
    });
    const nothing = createElement('p', {
        text: rows.length > 0 ? 'No matching items.' : 'Your inventory is empty.',
        hidden: rows.length > 0,
    });
    search.addEventListener('input', () => {
        const query = search.value.trim().toLowerCase();
        for (const { button, name } of rows) button.hidden = !name.includes(query);
        nothing.hidden = rows.some(({ button }) => !button.hidden);
    });
    // The list scrolls with the panel's body: a second scrolling area inside it would trap the finger.
    const list = createElement('div', { className: 'touch-item-list' }, ...rows.map(({ button }) => button));
    if (reason) panel.append(createElement('p', { text: reason, role: 'status' }));
    panel.append(search, list, nothing);
}

/** The dialog that drops items, since a phone has no mouse to drag them onto the map. */
export const createDropItemsDialog = () => ({ show: showItems });
