import { MouseState } from '../../core/input/MouseState';
import { Session } from '../../core/state/Session';
import { Cursor } from '../../renderer/cursor/Cursor';
import { WindowLinks } from './WindowLinks';
import { MouseMode } from './windowTypes';

/** Stops the map from picking what is under the pointer while a window covers it. */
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
    // A drag leaves a window without a mouseleave, and a prompt that closes gives the map its pointer wherever that is.
    host.addEventListener('mousedown', enter, { capture: true });
    const leave = (canPick: boolean) => {
        if (!isOver) return;
        isOver = false;
        if (!wasPicking) return;
        if (canPick) MouseState.intersect = true;
        WindowLinks.entities?.setOverEntity(null);
    };
    host.addEventListener('mouseleave', () => leave(!Session.FreezeUI));
    // A window that is taken from under the pointer gets no mouseleave.
    host.addEventListener('x_remove', () => leave(true));
}

/** A press brings the window to the front and takes the keyboard away from other windows. */
function focusOnPress(host: HTMLElement, focusWindow: () => void): void {
    host.addEventListener('mousedown', () => {
        focusWindow();
        if (host.contains(document.activeElement)) return;
        host.tabIndex = -1;
        host.focus({ preventScroll: true });
    });
}

/** Decides, by the window's mouse mode, what of the pointer's input still reaches the map. */
export function routePointer(host: HTMLElement, mode: MouseMode, focusWindow: () => void): void {
    if (mode === MouseMode.CROSS) return;
    if (mode === MouseMode.STOP) pausePicking(host);
    focusOnPress(host, focusWindow);
    host.addEventListener('touchstart', (event) => event.stopImmediatePropagation(), { passive: true });
}
