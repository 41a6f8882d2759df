import { Camera } from '../../renderer/camera/Camera';

/** The camera's direction counts eighths of a turn. */
const CAMERA_STEP = Math.PI / 4;

/** Turns a direction on the screen, y upward, into one on the map. */
export function toMapDirection(x: number, y: number): [x: number, y: number] {
    const angle = -Camera.direction * CAMERA_STEP;
    const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
    return [x * cos - y * sin, x * sin + y * cos];
}
