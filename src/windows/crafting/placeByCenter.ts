import type { Point, Size } from '../../ui/window/findPlaceBeside';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { standAt } from '../../ui/window/holdPlace';

/** Where the upper left corner of a box of that size lies in the middle of a screen. */
export const findCorner = ({ width, height }: Size, boxWidth: number, boxHeight: number): Point => ({
    left: (width - boxWidth) / 2,
    top: (height - boxHeight) / 2,
});

/** Puts a window's upper left corner there. */
export function placeByCenter(window: GUIComponent, boxWidth: number, boxHeight: number): void {
    standAt(window, (screen) => findCorner(screen, boxWidth, boxHeight));
}
