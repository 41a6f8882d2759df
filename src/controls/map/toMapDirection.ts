import { Camera } from '../../renderer/camera/Camera';

/** `Camera.direction` counts in eighths of a full turn. */
const CAMERA_STEP = Math.PI / 4;

/** Converts a direction on the screen, with y upward, to a direction on the map. */
export function toMapDirection(x: number, y: number): [x: number, y: number] {
    const angle = -Camera.direction * CAMERA_STEP;
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
    return [x * cos - y * sin, x * sin + y * cos];
}
