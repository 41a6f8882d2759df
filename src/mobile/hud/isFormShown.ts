import { isWindowShown } from '../../ui/kit/isWindowShown';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { UIManager } from '../../ui/window/UIManager';
import { MouseMode } from '../../ui/window/windowTypes';
import { Emoticons } from '../../windows/chat/Emoticons/Emoticons';
import { FPS } from '../../windows/options/FPS/FPS';
import { ShortCut } from '../../windows/skills/ShortCut/ShortCut';
import { BasicInfo } from '../../windows/status/BasicInfo/BasicInfo';

/** Stands on the screen while the player plays. Most such windows take no focus, or let the pointer through. */
const isPartOfHud = (window: GUIComponent) =>
    !window.needFocus ||
    window.mouseMode === MouseMode.CROSS ||
    [BasicInfo.getUI(), ShortCut, Emoticons, FPS].some((part) => part === window);

/** A window is open that the player works in, and whose fields and buttons the touch controls would cover. */
export function isFormShown(): boolean {
    for (const window of UIManager.components.values()) {
        if (isWindowShown(window) && !isPartOfHud(window)) return true;
    }
    return false;
}
