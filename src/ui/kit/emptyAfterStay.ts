import { spans } from '../../core/state/spans';
import type { GUIComponent } from '../window/GUIComponent';

/**
 * For a window's `init`: what it has been filled with for one character is gone for the next, though the window is only
 * taken out of the page.
 */
export function emptyAfterStay(window: GUIComponent, selector: string): void {
    spans.stay.onEnd(() => {
        for (const element of window.queryAll(selector)) {
            if (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) element.value = '';
            else element.replaceChildren();
        }
    });
}
