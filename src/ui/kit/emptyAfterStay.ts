import { spans } from '../../core/state/spans';
import type { GUIComponent } from '../window/GUIComponent';

/**
 * Empties an element of a window when the character leaves the game. The window itself survives, and would show the old
 * content to the next character. To be called in the window's `init`.
 */
export function emptyAfterStay(window: GUIComponent, selector: string): void {
    spans.stay.onEnd(() => {
        for (const element of window.queryAll(selector)) {
            if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) element.value = '';
            else element.replaceChildren();
        }
    });
}
