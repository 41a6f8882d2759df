import type { GUIComponent } from '../../ui/window/GUIComponent';
import { standAt } from '../../ui/window/holdPlace';

/** Lets the player move a window by everything but its controls. */
export function dragByBackground(window: GUIComponent, otherControls = ''): void {
    const controls = `ui-button, button, input, label${otherControls && `, ${otherControls}`}`;
    for (const control of window.queryAll(controls)) control.dataset.noDrag = '';
    window.draggable();
}

/** Centres a window sideways. The room above it is the spare height divided by `parts`: 2 is the middle. */
export function placeOnScreen(window: GUIComponent, width: number, height: number, parts = 2): void {
    standAt(window, (screen) => ({ top: (screen.height - height) / parts, left: (screen.width - width) / 2 }));
}

/** Runs an action for a press, which then goes no further. */
export function onPress(element: HTMLElement, action: () => void): void {
    element.addEventListener('mousedown', (event) => {
        event.stopImmediatePropagation();
        action();
    });
}
