import { KeyState } from '../../core/input/KeyState';
import type { GUIComponent } from '../window/GUIComponent';
import { isTextField } from './keys';

/**
 * Puts the cursor into a window that has opened only to be written in: into the first empty one of its fields, or else
 * into the last. A field that the player was typing into gets the keyboard back when the window closes. On a touch
 * screen nothing happens, because the keyboard would cover half of the game.
 */
export function beginWriting(window: GUIComponent, ...fields: readonly HTMLInputElement[]): void {
    if (matchMedia('(pointer: coarse)').matches) return;
    const before = KeyState.getDeepActiveElement();
    const field = fields.find(({ value }) => value === '') ?? fields.at(-1);
    field?.focus({ preventScroll: true });
    if (!isTextField(before) || before.getRootNode() === window.getRoot()) return;
    const stop = window.onHidden(() => {
        stop();
        // A field that has just been hidden has the focus until the next frame.
        const { activeElement } = document;
        if (activeElement === document.body || activeElement === window._host) before.focus({ preventScroll: true });
    });
}
