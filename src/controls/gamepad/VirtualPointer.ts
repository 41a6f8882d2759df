import { MouseState } from '../../core/input/MouseState';
import { EntityManager } from '../../entities/EntityManager';
import { Cursor } from '../../renderer/cursor/Cursor';
import { Renderer } from '../../renderer/frame/Renderer';
import { deepElementFromPoint } from '../../ui/drag/deepElementFromPoint';
import { isPressCover } from '../../ui/window/coverLastPress';
import { MapPointer } from '../map/MapPointer';
import { TOUCH_INPUT_CLASS } from '../touch/prepareTouchPage';

/** The pointer that the gamepad moves. The browser doesn't know its position. */
export const VirtualPointer = {
    getElement: (): Element | null => deepElementFromPoint(MouseState.screen.x, MouseState.screen.y),

    /**
     * The window or control under the pointer, else the map's canvas: at the very edge of the page the browser finds no
     * element. A cover over the last press doesn't count, since it goes by itself while the pointer rests.
     */
    getWindow(): Element {
        const { x, y } = MouseState.screen;
        return document.elementsFromPoint(x, y).find((element) => !isPressCover(element)) ?? Renderer.canvas;
    },

    /** Moves the pointer to a place on the page, in pixels. */
    moveTo(x: number, y: number): void {
        Object.assign(MouseState.screen, { x, y });
        Cursor.moveTo(x, y);
        document.body.classList.remove(TOUCH_INPUT_CLASS);
        VirtualPointer.updatePicking();
    },

    /** Lets the map find the entity under the pointer, unless a window covers the place. */
    updatePicking(): void {
        MapPointer.setOnMap(VirtualPointer.getWindow() === Renderer.canvas);
        if (MouseState.intersect) return;
        EntityManager.setOverEntity(null);
        // The map shows whether its cells can be walked on, and nobody else takes that sign back.
        if (Cursor.getActualType() === Cursor.ACTION.NOWALK) Cursor.setType(Cursor.ACTION.DEFAULT);
    },
};
