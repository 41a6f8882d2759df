import { recognizePress } from '../recognizePress';
import { hideButtonTip, showButtonTip } from './buttonTip';

const HOLD_MS = 1000;
const MAX_MOVE_PIXELS = 10;

const isMouse = (event: MouseEvent) => event instanceof PointerEvent && event.pointerType === 'mouse';

/** Makes a button act on a tap or a mouse click, and show its tip while a finger holds it. */
export function bindTapAndHold(root: ParentNode, selector: string, action: () => void): void {
    const button = root.querySelector<HTMLElement>(selector);
    if (!button) return;
    let isTipShown = false;
    recognizePress(button, {
        holdMs: HOLD_MS,
        movePixels: MAX_MOVE_PIXELS,
        staysHeld: true,
        accepts: (event) => !isMouse(event),
        onTap: () => action(),
        onHold: () => {
            isTipShown = true;
            showButtonTip(button);
        },
        onEnd: () => {
            if (isTipShown) hideButtonTip();
            isTipShown = false;
        },
    });
    // A mouse click acts however long the mouse button was down.
    button.addEventListener('click', (event) => isMouse(event) && event.detail > 0 && action());
}
