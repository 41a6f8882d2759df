import { getMessage } from '../../db/lookups/messages';
import { getSceneSize } from '../../ui/window/getSceneSize';
import { createBox, UIManager } from '../../ui/window/UIManager';

const NAME = 'WinDeal';
const QUESTION = 92;
const [BUY, SELL] = [0, 1];

/** Asks whether the player wants to buy (0) or to sell (1); cancelling gives no answer. */
export function showDealBox(onChoice: (type: number) => void): void {
    const choose = (type: number) => () => {
        box.remove();
        onChoice(type);
    };
    UIManager.components.get(NAME)?.remove();
    const box = createBox(NAME, getMessage(QUESTION), [
        ['buy', choose(BUY)],
        ['sell', choose(SELL)],
        ['cancel', () => box.remove()],
    ]);
    // Registered, so that a map change takes it away with the other windows.
    UIManager.addComponent(box).prepare();
    box.draggable().ui?.css({ top: getSceneSize().height / 1.5 });
    box.append();
}
