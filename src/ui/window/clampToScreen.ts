import { isLaidOut } from './elementStyle';
import { moveAside, moveBack } from './moveAside';
import type { MagnetFlags } from './windowTypes';

/**
 * Moves an element into the screen, and to the right and bottom edges that it sticks to. It has its own place again as
 * soon as the screen has room for that.
 */
export function clampToScreen(
    element: HTMLElement | undefined,
    width: number,
    height: number,
    magnet?: Readonly<MagnetFlags>,
): void {
    // A hidden element has no size. It is moved when it is shown.
    if (!element || !isLaidOut(element)) return;
    // The window was moved for a field that the player types into. It returns to its place by itself.
    if (element.style.transform) return;
    moveBack(element);
    const box = element.getBoundingClientRect();
    const place: { left?: string; top?: string } = {};
    if (box.bottom > height) place.top = `${height - Math.min(box.height, height)}px`;
    if (box.top < 0) place.top = '0px';
    if (box.right > width) place.left = `${width - Math.min(box.width, width)}px`;
    if (box.left < 0) place.left = '0px';
    if (magnet?.BOTTOM) place.top = `${height - box.height}px`;
    if (magnet?.RIGHT) place.left = `${width - box.width}px`;
    if (place.left !== undefined || place.top !== undefined) moveAside(element, place);
}
