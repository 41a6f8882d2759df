import { hideButtonTip, showButtonTip } from './buttonTip';

const HOLD_MS = 1000;
/** A click within this time after a touch was sent by the browser for that touch. */
const CLICK_AFTER_TOUCH_MS = 750;
const MAX_MOVE_PIXELS = 10;

/** Makes a button act on a tap or a mouse click, and show its tip while it is held. */
export function bindTapAndHold(root: ParentNode, selector: string, action: () => void): void {
    const button = root.querySelector<HTMLElement>(selector);
    if (!button) return;
    let wasTouched = false;
    let isTipShown = false;
    let touchEndTimer: ReturnType<typeof setTimeout> | undefined;
    let holdTimer: ReturnType<typeof setTimeout> | undefined;
    let startX = 0;
    let startY = 0;

    const act = (event: Event) => {
        action();
        event.preventDefault();
        event.stopPropagation();
    };
    const endHold = () => {
        clearTimeout(holdTimer);
        holdTimer = undefined;
    };
    const showTip = () => {
        holdTimer = undefined;
        isTipShown = true;
        showButtonTip(button);
    };
    const start = (event: TouchEvent) => {
        const [touch] = event.changedTouches;
        startX = touch.clientX;
        startY = touch.clientY;
        wasTouched = true;
        isTipShown = false;
        clearTimeout(touchEndTimer);
        endHold();
        holdTimer = setTimeout(showTip, HOLD_MS);
        event.preventDefault();
        event.stopImmediatePropagation();
    };
    const move = ({ changedTouches: [touch] }: TouchEvent) => {
        if (Math.hypot(touch.clientX - startX, touch.clientY - startY) > MAX_MOVE_PIXELS) endHold();
    };
    const end = (event: TouchEvent) => {
        const isTap = holdTimer !== undefined && event.type === 'touchend';
        endHold();
        clearTimeout(touchEndTimer);
        touchEndTimer = setTimeout(() => {
            wasTouched = false;
        }, CLICK_AFTER_TOUCH_MS);
        if (isTipShown) {
            isTipShown = false;
            hideButtonTip();
        } else if (isTap) {
            act(event);
        }
    };
    const click = (event: MouseEvent) => {
        if (!wasTouched) {
            act(event);
            return;
        }
        wasTouched = false;
        clearTimeout(touchEndTimer);
        event.preventDefault();
        event.stopPropagation();
    };
    button.addEventListener('touchstart', start, { passive: false });
    button.addEventListener('touchmove', move);
    button.addEventListener('touchend', end);
    button.addEventListener('touchcancel', end);
    button.addEventListener('click', click);
}
