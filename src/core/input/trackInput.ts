import { Disposables } from '../Disposables';
import { listen } from '../listen';
import { KeyState } from './KeyState';
import { MouseState } from './MouseState';

/** Keeps `KeyState` and `MouseState` up to date. Returns a function that ends it. */
export function trackInput(page: Window = window): () => void {
    const readModifiers = ({ shiftKey, ctrlKey, altKey }: KeyboardEvent) => {
        Object.assign(KeyState, { SHIFT: shiftKey, CTRL: ctrlKey, ALT: altKey });
    };
    const owned = new Disposables();
    owned.add(listen(page, 'keydown', readModifiers, { capture: true }));
    owned.add(listen(page, 'keyup', readModifiers, { capture: true }));
    // Modifier keys may have been released while the window was in the background, so none counts as held.
    owned.add(listen(page, 'focus', () => Object.assign(KeyState, { SHIFT: false, CTRL: false, ALT: false })));
    const followPointer = ({ pageX, pageY, pointerType }: PointerEvent) => {
        // Fingers move the pointer only on the map, where `controls/touch` follows them.
        if (pointerType !== 'touch') Object.assign(MouseState.screen, { x: pageX, y: pageY });
    };
    owned.add(listen(page, 'pointermove', followPointer, { passive: true }));
    return () => owned.dispose();
}
