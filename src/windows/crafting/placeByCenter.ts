import type { Point, Size } from '../../ui/window/findPlaceBeside';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { standAt } from '../../ui/window/holdPlace';

/** The upper left corner of a box of this size in the middle of a screen. */
export const findCorner = ({ width, height }: Size, boxWidth: number, boxHeight: number): Point => ({
    left: (width - boxWidth) / 2,
    top: (height - boxHeight) / 2,
});

/** Places a window's upper left corner where a box of this size would have it in the middle of the screen. */
export function placeByCenter(window: GUIComponent, boxWidth: number, boxHeight: number): void {
    standAt(window, (screen) => findCorner(screen, boxWidth, boxHeight));
}
