import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { Cursor } from '../../renderer/cursor/Cursor';
import { WindowLinks } from './WindowLinks';
import { MouseMode } from './windowTypes';

/** Tells the map that a window covers the pointer, so that nothing on the map is under it. */
export function pausePicking(host: HTMLElement): void {
    let isOver = false;
    let wasPicking = false;

    const enter = () => {
        if (isOver && !MouseState.intersect) return;
        isOver = true;
        wasPicking = MouseState.intersect;
        if (!wasPicking) return;
        MouseState.intersect = false;
        Cursor.setType(Cursor.ACTION.DEFAULT);
        WindowLinks.entities?.setOverEntity(null);
    };
    host.addEventListener('mouseenter', enter);
    // `mouseover` comes before `mouseenter`. If only the latter counted, an element of the window would remember the
    // map's cursor, and show it when the pointer leaves the element but not the window.
    host.addEventListener('mouseover', enter, { capture: true });
    // A drag can leave a window without a mouseleave event, and a closing prompt lets the map have the pointer,
    // wherever that is. So a press counts as entering the window.
    host.addEventListener('mousedown', enter, { capture: true });
    const leave = (canPick: boolean) => {
        if (!isOver) return;
        isOver = false;
        if (!wasPicking) return;
        if (canPick) MouseState.intersect = true;
        WindowLinks.entities?.setOverEntity(null);
    };
    host.addEventListener('mouseleave', () => leave(!Session.FreezeUI));
    // A window that is removed under the pointer gets no mouseleave event.
    host.addEventListener('x_remove', () => leave(true));
}

/** Makes a press bring the window to the front and take the keyboard from other windows. */
function focusOnPress(host: HTMLElement, focusWindow: () => void): void {
    host.addEventListener('mousedown', () => {
        focusWindow();
        if (host.contains(document.activeElement)) return;
        host.tabIndex = -1;
        host.focus({ preventScroll: true });
    });
}

/** Decides which mouse events reach the map under a window. This depends on the window's mouse mode. */
export function routePointer(host: HTMLElement, mode: MouseMode, focusWindow: () => void): void {
    if (mode === MouseMode.CROSS) return;
    if (mode === MouseMode.STOP) pausePicking(host);
    focusOnPress(host, focusWindow);
    host.addEventListener('touchstart', (event) => event.stopImmediatePropagation(), { passive: true });
}
