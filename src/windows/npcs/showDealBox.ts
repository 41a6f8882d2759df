import { getMessage } from '../../db/lookups/messages';
import { openBox } from '../../ui/boxes/WinPopup/openBox';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { getSceneSize } from '../../ui/window/getSceneSize';

const QUESTION = 92;
const [BUY, SELL] = [0, 1];

let box: GUIComponent | undefined;

/** Asks whether the player wants to buy (0) or to sell (1); cancelling gives no answer. */
export function showDealBox(onChoice: (type: number) => void): void {
    box?.remove();
    box = openBox('WinDeal', {
        text: getMessage(QUESTION),
        buttons: [['buy', () => onChoice(BUY)], ['sell', () => onChoice(SELL)], ['cancel']],
        span: 'screen',
    });
    box.ui?.css({ top: getSceneSize().height / 1.5 });
    box._fixPositionOverflow();
}
