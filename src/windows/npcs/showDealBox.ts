/*
 * Asks between buying and selling in one shared box: a new question replaces the one before it.
 */
import { getMessage } from '../../db/lookups/messages';
import { openBox } from '../../ui/boxes/WinPopup/openBox';
import { popupPosition } from '../../ui/boxes/WinPopup/WinPopup';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { standAt } from '../../ui/window/holdPlace';

const QUESTION = 92;
const [BUY, SELL] = [0, 1];

let box: GUIComponent | undefined;

/** Asks whether the player wants to buy (0) or to sell (1); cancelling gives no answer. */
export function showDealBox(onChoice: (type: number) => void): void {
    // Hides the earlier box first, because the variable holds only the newest one.
    box?.hide();
    box = openBox('WinDeal', {
        text: getMessage(QUESTION),
        buttons: [['buy', () => onChoice(BUY)], ['sell', () => onChoice(SELL)], ['cancel']],
        span: 'screen',
    });
    // Keeps the usual popup place except for the top: 600 on a screen 900 high.
    standAt(box, (screen) => ({ ...popupPosition(screen), top: screen.height / 1.5 }));
}
