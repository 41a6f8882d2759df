import { KeyState } from '../../core/input/KeyState';
import { Camera } from '../../renderer/camera/Camera';

const THRESHOLD_PIXELS = 10;
/** How much the movements of two fingers may differ and still count as a movement together. */
const PARALLEL_TOLERANCE = 0.25;
const ZOOM_PER_PIXEL = 0.1;

const getSpread = ([a, b]: readonly Touch[]) => Math.hypot(a.pageX - b.pageX, a.pageY - b.pageY);

/** How far two fingers have moved together on one axis, in whole pixels. */
function getCommonMove(a: number, b: number): number {
    const isParallel = a !== 0 && b !== 0 && Math.abs(1 - a / b) < PARALLEL_TOLERANCE;
    return isParallel ? (a + b) >> 1 : 0;
}

let startTouches: readonly Touch[] | undefined;

/** Two fingers on the map: moved together they turn and tilt the camera, moved apart they zoom. */
export const CameraGesture = {
    isActive: () => startTouches !== undefined,

    start(touches: readonly Touch[]): void {
        startTouches = touches;
    },

    move(touches: readonly Touch[]): void {
        if (!startTouches || touches.length < 2) return;
        const [startA, startB] = startTouches;
        const [a, b] = touches;
        const x = getCommonMove(a.pageX - startA.pageX, b.pageX - startB.pageX);
        const y = getCommonMove(a.pageY - startA.pageY, b.pageY - startB.pageY);
        const spread = getSpread(touches) - getSpread(startTouches);
        if (!Camera.action.active && Math.max(Math.abs(x), Math.abs(y)) > THRESHOLD_PIXELS) {
            // The camera now follows the pointer as when the mouse drags it. With Shift the same drag tilts the camera.
            KeyState.SHIFT = Math.abs(y) > Math.abs(x);
            Camera.rotate(true);
        } else if (Math.abs(spread) > THRESHOLD_PIXELS) {
            // Each further movement of the fingers changes the zoom again, by more the further they have moved apart or
            // together.
            Camera.zoomFinal -= spread * ZOOM_PER_PIXEL;
            Camera.clampZoomFinal();
        }
    },

    end(): void {
        startTouches = undefined;
        KeyState.SHIFT = false;
        Camera.rotate(false);
    },
};
