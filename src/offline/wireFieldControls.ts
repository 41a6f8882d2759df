/*
 * Joins the page's buttons, stick and window events to TrainingField, and runs a timer that shows
 * the player's cell and keeps a held stick walking.
 */
import { every } from '../core/every';
import { listen } from '../core/listen';
import { getPageElement } from '../launcher/getPageElement';
import { Joystick } from './Joystick';
import { TrainingField } from './TrainingField';

const TICK_MS = 150;

function tick(): void {
    const { player } = TrainingField;
    // There is no player until the field has been entered, and a hidden page must not go on
    // walking.
    if (!player || document.hidden) return;
    const [x, y] = player.position;
    getPageElement('coordinates').textContent = `new_1-1 · ${Math.round(x)}, ${Math.round(y)}`;
    TrainingField.walkByStick();
}

/** Connects the field's controls on the page, for as long as the page lives. */
export function wireFieldControls(): void {
    // These are handed over as bare functions, so they have to work without `this`.
    const { cancelMovement, followStick, turnView, toggleSeat, attack } = TrainingField;
    Joystick.wire(followStick, cancelMovement);
    listen(window, 'blur', cancelMovement);
    listen(window, 'mobilemenu', cancelMovement);
    listen(document, 'visibilitychange', cancelMovement);
    every(TICK_MS, tick);
    listen(getPageElement('turn'), 'click', turnView);
    listen(getPageElement('sit'), 'click', toggleSeat);
    listen(getPageElement('swing'), 'click', attack);
}
