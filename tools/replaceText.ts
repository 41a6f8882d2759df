import type { GUIComponent } from '../src/ui/window/GUIComponent';
import { UIManager } from '../src/ui/window/UIManager';

// Runs on the page of `npm run dev`.

/** Builds a window anew. The window then fills itself as it does when it is opened. */
function rebuild(window: GUIComponent): void {
    const { isShown } = window;
    window.remove();
    window.__loaded = false;
    if (isShown) window.append();
}

/**
 * Gives changed styles or markup to the windows and the page. Returns false if nothing uses the text. The modules that
 * import the text have the new one already.
 */
export function replaceText(before: string, now: string): boolean {
    if (!before || !now) return false;
    let isFound = false;
    const replaceIn = (owner: object, field: string): boolean => {
        const text: unknown = Reflect.get(owner, field);
        if (typeof text !== 'string' || !text.includes(before)) return false;
        isFound = true;
        return Reflect.set(
            owner,
            field,
            text.replace(before, () => now),
        );
    };
    const windows = [...UIManager.components.values()];
    for (const root of [document, ...windows.flatMap(({ _shadow }) => _shadow ?? [])]) {
        for (const style of root.querySelectorAll('style')) replaceIn(style, 'textContent');
    }
    for (const window of windows) {
        replaceIn(window, 'cssText');
        const hasMarkup = window.render?.().includes(now) ?? false;
        if (replaceIn(window.phoneLook, 'sheet') || hasMarkup) rebuild(window);
        isFound ||= hasMarkup;
    }
    return isFound;
}
