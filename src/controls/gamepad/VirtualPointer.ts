import { MouseState } from '../../core/input/MouseState';
import { EntityManager } from '../../entities/EntityManager';
import { Cursor } from '../../renderer/cursor/Cursor';
import { Renderer } from '../../renderer/frame/Renderer';
import { deepElementFromPoint } from '../../ui/drag/deepElementFromPoint';
import { MapPointer } from '../map/MapPointer';
import { TOUCH_INPUT_CLASS } from '../touch/prepareTouchPage';

/** The pointer as the gamepad moves it, which the page knows nothing of. */
export const VirtualPointer = {
    getElement: (): Element | null => deepElementFromPoint(MouseState.screen.x, MouseState.screen.y),

    /** The window or control of the page that it points at; the map's canvas where there is none. */
    getWindow: (): Element => document.elementFromPoint(MouseState.screen.x, MouseState.screen.y) ?? Renderer.canvas,

    /** Takes page pixels. */
    moveTo(x: number, y: number): void {
        Object.assign(MouseState.screen, { x, y });
        Cursor.moveTo(x, y);
        document.body.classList.remove(TOUCH_INPUT_CLASS);
        VirtualPointer.updatePicking();
    },

    /** Lets the map pick what is under the pointer, unless a window covers it. */
    updatePicking(): void {
        const element = VirtualPointer.getElement();
        // On the outermost pixels there is no element.
        MapPointer.setOnMap(!element || element === Renderer.canvas);
        if (!MouseState.intersect) EntityManager.setOverEntity(null);
    },
};
