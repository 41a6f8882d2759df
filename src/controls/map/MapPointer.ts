import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { EntityManager } from '../../entities/EntityManager';
import { Renderer } from '../../renderer/frame/Renderer';
import { MapScene } from '../../scene/MapScene';

/** A finger or the gamepad has used the pointer, and the mouse has not been back on the map since. */
let isTakenFromMouse = false;

function returnToMouse({ pointerType, target }: PointerEvent): void {
    if (!isTakenFromMouse || pointerType !== 'mouse') return;
    const isOnMap = target === Renderer.canvas;
    MapPointer.setOnMap(isOnMap);
    if (!isOnMap) EntityManager.setOverEntity(null);
    isTakenFromMouse = !isOnMap;
}

/** Whether the pointer is the map's or a window's. The windows only see a mouse come and go. */
export const MapPointer = {
    /** For a finger or the gamepad, which have to say so themselves. */
    setOnMap(isOnMap: boolean): void {
        isTakenFromMouse = true;
        MouseState.intersect = isOnMap && Boolean(Session.Entity) && !Session.FreezeUI && !MapScene.loading;
    },

    /** A finger has left the map, and with it the pointer: nothing is marked, named or picked where it was last. */
    lift(): void {
        MapPointer.setOnMap(false);
        Object.assign(MouseState.screen, { x: -1, y: -1 });
        EntityManager.setOverEntity(null);
    },

    /** Gives the pointer back to the mouse as soon as that moves. */
    watchMouse(): void {
        listen(window, 'pointermove', returnToMouse, { passive: true });
    },
};
