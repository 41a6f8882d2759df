import type { GUIComponent } from '../../ui/window/GUIComponent';
import { getSceneSize } from '../../ui/window/getSceneSize';

/** Puts a window's top left corner where that of a box of this size lies in the middle of the screen. */
export function placeByCenter({ ui }: GUIComponent, boxWidth: number, boxHeight: number): void {
    const { width, height } = getSceneSize();
    ui?.css({ left: Math.max((width - boxWidth) / 2, 0), top: Math.max((height - boxHeight) / 2, 0) });
}
