import type { GUIComponent } from '../../ui/window/GUIComponent';

/** Names controls of a window, by selector, where their pictures aren't shown: a name is also the text of an empty one. */
export function labelControls(window: GUIComponent, labels: Readonly<Record<string, string>>): void {
    for (const [selector, label] of Object.entries(labels)) {
        for (const control of window.queryAll(selector)) {
            control.ariaLabel = control.title = label;
            if (!control.textContent.trim()) control.textContent = label;
        }
    }
}
