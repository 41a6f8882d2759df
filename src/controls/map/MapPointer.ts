import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { showTappedName } from '../../entities/control/showTappedName';
import { EntityManager } from '../../entities/EntityManager';
import { Renderer } from '../../renderer/frame/Renderer';
import { MapScene } from '../../scene/MapScene';

/** True after a finger or the gamepad has used the pointer, until the mouse moves over the map again. */
let isTakenFromMouse = false;

function returnToMouse({ pointerType, target }: PointerEvent): void {
    if (!isTakenFromMouse || pointerType !== 'mouse') return;
    const isOnMap = target === Renderer.canvas;
    MapPointer.setOnMap(isOnMap);
    if (!isOnMap) EntityManager.setOverEntity(null);
    isTakenFromMouse = !isOnMap;
}

/**
 * Keeps track of whether the pointer is on the map or on a window, also for fingers and the gamepad, which windows
 * don't notice by themselves.
 */
export const MapPointer = {
    /** Says whether a finger or the gamepad points at the map. */
    setOnMap(isOnMap: boolean): void {
        isTakenFromMouse = true;
        MouseState.intersect = isOnMap && Boolean(Session.Entity) && !Session.FreezeUI && !MapScene.loading;
    },

    /**
     * Takes the pointer off the map when a finger is lifted, so that nothing stays highlighted at its last place. Only
     * the name of a unit that was tapped stays readable for a while.
     */
    lift(): void {
        const touched = EntityManager.getOverEntity();
        MapPointer.setOnMap(false);
        Object.assign(MouseState.screen, { x: -1, y: -1 });
        EntityManager.setOverEntity(null);
        if (touched) showTappedName(touched);
    },

    /** Starts to give the pointer back to the mouse whenever it moves. */
    watchMouse(): void {
        listen(window, 'pointermove', returnToMouse, { passive: true });
    },
};
