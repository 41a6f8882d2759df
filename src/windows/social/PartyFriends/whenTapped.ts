import { Disposables } from '../../../core/Disposables';
import { preventClick } from '../../../core/input/preventClick';
import { listen } from '../../../core/listen';

/** A finger that moves further than this swipes. */
const MOVE_PX = 10;

/** Makes a function that listens to further events of the pointer of a press, wherever on the page they happen. */
export const followPointer =
    (press: PointerEvent, owned: Disposables) =>
    (type: string, handler: (event: PointerEvent) => void): void => {
        const ifSamePointer = (event: PointerEvent) => event.pointerId === press.pointerId && handler(event);
        owned.add(listen(window, type, ifSamePointer, { capture: true }));
    };

/** Calls back when the finger of a press is lifted, unless it has swiped or opened a menu. */
export function whenTapped(press: PointerEvent, act: () => void): void {
    const owned = new Disposables();
    const follow = followPointer(press, owned);
    follow('pointermove', ({ clientX, clientY }) => {
        if (Math.hypot(clientX - press.clientX, clientY - press.clientY) > MOVE_PX) owned.dispose();
    });
    follow('pointercancel', () => owned.dispose());
    owned.add(listen(window, 'contextmenu', () => owned.dispose(), { capture: true }));
    follow('pointerup', (event) => {
        owned.dispose();
        // The click that follows a tap could hit a window that the tap has brought back.
        listen(event.composedPath()[0], 'touchend', preventClick, { once: true });
        act();
    });
}
