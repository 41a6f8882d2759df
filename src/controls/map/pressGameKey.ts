import { KeyState } from '../../core/input/KeyState';
import { KeyShortcuts } from '../../windows/chat/KeyShortcuts';

/** Sends the press of a key without modifier keys. */
export function sendKey(target: EventTarget, keyCode: number): void {
    const options = { keyCode, which: keyCode, bubbles: true, cancelable: true, composed: true };
    target.dispatchEvent(new KeyboardEvent('keydown', options));
}

/** Presses a key for the game. A text field that has the focus loses it, so that it doesn't take the key. */
export function dispatchGameKey(keyCode: number): void {
    const focused = KeyState.getDeepActiveElement();
    if (focused instanceof HTMLElement) focused.blur();
    sendKey(window, keyCode);
}

/** Runs what the player has bound to a key, else presses the key. */
export function pressGameKey(keyCode: number): void {
    if (!KeyShortcuts.process(keyCode)) dispatchGameKey(keyCode);
}
