import type { ReadonlyMat4 } from 'gl-matrix';
import { Renderer } from '../../renderer/frame/Renderer';
import { VerticalFlip } from '../../renderer/postprocess/VerticalFlip';

/** A place far enough to the left to hide anything. */
const OFF_SCREEN = -10_000;

/** The result of `findScreenPoint`, in pixels of the page; the next call overwrites it. */
export const screenPoint = { x: 0, y: 0 };

/** Finds where the point above an entity's feet, in units of its billboard, is seen on the screen. */
export function findScreenPoint(clipMatrix: ReadonlyMat4, height: number): void {
    const w = clipMatrix[7] * height + clipMatrix[15] || 1;
    if (w < 0) {
        // A point behind the camera would be mirrored into the view.
        screenPoint.x = screenPoint.y = OFF_SCREEN;
        return;
    }
    const x = (clipMatrix[4] * height + clipMatrix[12]) / w;
    const y = (clipMatrix[5] * height + clipMatrix[13]) / w;
    const halfWidth = Renderer.width / 2;
    const halfHeight = Renderer.height / 2;
    screenPoint.x = halfWidth + Math.round(halfWidth * x);
    const rise = Math.round(halfHeight * y);
    screenPoint.y = VerticalFlip.isActive() ? halfHeight + rise : halfHeight - rise;
}
