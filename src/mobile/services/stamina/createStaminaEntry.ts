/*
 * Defines the Stamina button of the HUD and its details dialog, both drawn from one
 * `StaminaTracker`. A tap goes straight to the tracker, while a released hold opens the dialog
 * after a short delay. Each view has its own `draw`, which runs once at the start and again on
 * every change of the tracker.
 */
import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { after } from '../../../core/after';
import { createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import type { HudEntry } from '../../hud/HudServices';
import { installSheet } from '../../kit/installSheet';
import { setAttribute, setText } from '../../kit/writeChanges';
import type { StaminaTracker } from './StaminaTracker';
import styles from './stamina.css?raw';

const HOLD_MS = 550;
const MOVE_PIXELS = 10;
/** The dialog opens after this delay. Otherwise the click of the lifted finger would hit it. */
const OPENING_DELAY_MS = 350;
const HELP =
    'Tap the Stamina icon to turn card stamina on or off. Daily account limit: 6,000 kills; VIP: 12,000. Resets at ' +
    'server midnight. At zero, monster cards stop dropping. Other loot and EXP continue. While stamina is off, kills ' +
    'do not consume it and monster cards cannot drop.';

function openDetails(tracker: StaminaTracker): void {
    // Tested when the dialog is due, since something else may have blocked the HUD during the
    // delay.
    if (Hud.blocked()) return;
    const line = createElement('p', { className: 'hvl-stamina-detail', role: 'status' });
    const draw = () => {
        const { status } = tracker;
        const counts = status && `${status.remaining.toLocaleString()} / ${status.total.toLocaleString()}`;
        setText(line, counts ? `${counts} kills remaining` : 'Checking server stamina…');
    };
    // The reply comes back through the tracker's change event. Until then the dialog shows the
    // last known counts, or the checking text if there are none.
    tracker.refresh();
    Hud.openDialog('Card stamina').append(line, createElement('p', { text: HELP }));
    // The subscription ends with the dialog. Otherwise each opening would leave a listener that
    // updates a removed paragraph.
    Hud.dialogs.whileOpen.add(tracker.onChange(draw));
    draw();
}

function followTracker(button: HTMLButtonElement, tracker: StaminaTracker): void {
    const value = createElement('small');
    const draw = () => {
        const { isOn, isBusy, status } = tracker;
        // This is text, so a count of 0 becomes "0", which is truthy and still gets into the
        // label. It is undefined while stamina is off or no status is known.
        const remaining = isOn ? status?.remaining.toLocaleString() : undefined;
        const count = remaining ? `. ${remaining} kills remaining` : '';
        // Reads "OFF" when off, a dash when on without a status, and otherwise the count.
        setText(value, isOn ? (remaining ?? '—') : 'OFF');
        setAttribute(button, 'aria-label', `Stamina ${isOn ? 'on' : 'off'}${count}. Tap to toggle; hold for details.`);
        setAttribute(button, 'aria-pressed', isOn);
        setAttribute(button, 'aria-busy', isBusy);
        button.classList.toggle('hvl-stamina-off', !isOn);
    };
    installSheet(Hud.root, 'hvl-stamina-style', styles);
    button.removeAttribute('title');
    button.append(value);
    tracker.onChange(draw);
    draw();
}

/** Creates the Stamina button beside the status card. A tap turns stamina on or off, and a hold opens the details. */
export const createStaminaEntry = (tracker: StaminaTracker): HudEntry => ({
    id: 'hvl-stamina',
    label: 'Stamina',
    icon: 'stamina',
    action: () => tracker.toggle(),
    press: {
        holdMs: HOLD_MS,
        movePixels: MOVE_PIXELS,
        // The timer's stop function is handed to `whileShown`, which ties the pending opening to
        // the touch interface being shown.
        onHoldRelease: () => MobileUI.whileShown.add(after(OPENING_DELAY_MS, () => openDetails(tracker))),
    },
    onButton: (button) => followTracker(button, tracker),
});
