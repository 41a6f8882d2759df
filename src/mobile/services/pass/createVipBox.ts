/*
 * Builds the box that leads the player through a VIP purchase. It holds no state: `draw` reads the
 * snapshot of the purchase and lets its phase decide which buttons appear and whether the box is
 * visible. The caller must call `draw` after each change, and can read from `element.hidden`
 * whether the box covers the panel.
 */
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { setHidden, setText } from '../../kit/writeChanges';
import { createPaymentButton } from '../createPaymentButton';
import { CANCELLABLE_PHASES, isAmong, type VipPurchase, type VipQuote, WAITING_PHASES } from './createVipPurchase';

const TITLE = 'Buy VIP Pass';

function describeQuote({ price, carried, wallet }: VipQuote): string {
    // Shown only if the carried tokens don't cover the price. At a price of 100 with 20 carried,
    // it announces a transfer of 80; with 100 carried, the line is left out.
    const transfer = `On confirmation, transfer ${price - carried} wallet tokens to your inventory, then pay ${price} tokens and activate VIP.`;
    const lines = [`30 days · ${price} Hearthvale Tokens`, `Carried: ${carried} · Wallet: ${wallet}`];
    return (price > carried ? [...lines, transfer] : lines).join('\n');
}

/** Creates the box for buying VIP, which covers the panel of the pass. */
export function createVipBox(purchase: VipPurchase) {
    const message = createElement('p', { role: 'status' });
    const price = createElement('p', { className: 'hvl-vip-price' });
    // A payment may never be answered, and the box covers the panel's own buttons. So the box has a button that closes
    // the panel; the payment goes on.
    const close = createButton('Close', Hud.closeDialog, { id: 'hvl-vip-close' });
    // Confirming spends tokens, so it ignores double taps and does nothing while the HUD is
    // blocked. Cancelling needs neither check.
    const confirm = createPaymentButton('Okay', () => Hud.blocked() || purchase.confirm(), { id: 'hvl-vip-confirm' });
    const cancel = createButton('Cancel', () => purchase.cancel(), { id: 'hvl-vip-cancel' });
    const box = createElement(
        'div',
        { className: 'hvl-vip-confirm', role: 'alertdialog', label: TITLE },
        createElement('h2', { text: TITLE }),
        message,
        price,
        createElement('div', { className: 'hvl-vip-actions' }, close, confirm, cancel),
    );
    const element = createElement('div', { className: 'hvl-vip-modal' }, box);

    function draw(): void {
        const { phase, quote, message: text } = purchase.snapshot();
        const [isWaiting, canCancel] = [isAmong(phase, WAITING_PHASES), isAmong(phase, CANCELLABLE_PHASES)];
        // In a phase that neither waits nor can be cancelled, there is nothing to decide here, so
        // the box disappears.
        setHidden(element, !isWaiting && !canCancel);
        setText(message, text);
        setText(price, quote ? describeQuote(quote) : '');
        setHidden(close, !isWaiting);
        setHidden(confirm, phase !== 'confirm');
        setHidden(cancel, !canCancel);
    }
    return { element, draw };
}
