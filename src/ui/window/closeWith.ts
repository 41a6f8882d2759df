import type { GUIComponent } from './GUIComponent';

/** For each pop-up that closes with another window, a function that separates the two again. */
const endings = new WeakMap<GUIComponent, () => void>();

/**
 * On a phone, closes a pop-up together with the window in which the player has asked for it, whatever closes that. On a
 * desktop, and without such a window, it stays.
 */
export function closeWith(popUp: GUIComponent, opener: GUIComponent | undefined): void {
    endings.get(popUp)?.();
    endings.delete(popUp);
    if (!opener || !matchMedia('(pointer: coarse)').matches) return;
    const end = opener.onHidden(() => popUp.hide());
    endings.set(popUp, end);
}
