import type { GUIComponent } from '../../ui/window/GUIComponent';

/**
 * Gives names to a window's controls, by selector, where their pictures aren't shown. An empty control also shows its
 * name.
 */
export function labelControls(window: GUIComponent, labels: Readonly<Record<string, string>>): void {
    for (const [selector, label] of Object.entries(labels)) {
        for (const control of window.queryAll(selector)) {
            control.ariaLabel = control.title = label;
            if (!control.textContent.trim()) control.textContent = label;
        }
    }
}
