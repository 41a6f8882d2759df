import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';

/**
 * Whether a window stays on the screen while the player plays. Most such windows take no focus or let presses through.
 */
const isPartOfHud = (window: GUIComponent) =>
    !window.needFocus || window.mouseMode === MouseMode.CROSS || window.phoneLook.form === 'hud';

/** Whether a window with fields and buttons is open, which the touch controls would cover. */
export function isFormShown(): boolean {
    for (const window of UIManager.components.values()) {
        if (window.isShown && !isPartOfHud(window)) return true;
    }
    return false;
}
