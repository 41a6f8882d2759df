import { isLaidOut } from './elementStyle';
import type { MagnetFlags } from './windowTypes';

/** Moves an element into the screen, and to the right and bottom edges that it sticks to. */
export function clampToScreen(
    element: HTMLElement | undefined,
    width: number,
    height: number,
    magnet?: Readonly<MagnetFlags>,
): void {
    // A hidden element has no size to go by; it is moved when it shows.
    if (!element || !isLaidOut(element)) return;
    // It has made room for a field that is typed into, and goes back to its place by itself.
    if (element.style.transform) return;
    const box = element.getBoundingClientRect();
    const { style } = element;
    if (box.bottom > height) style.top = `${height - Math.min(box.height, height)}px`;
    if (box.top < 0) style.top = '0px';
    if (box.right > width) style.left = `${width - Math.min(box.width, width)}px`;
    if (box.left < 0) style.left = '0px';
    if (magnet?.BOTTOM) style.top = `${height - box.height}px`;
    if (magnet?.RIGHT) style.left = `${width - box.width}px`;
}
