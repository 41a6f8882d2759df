const DEGREE = Math.PI / 180;
/** Cells ahead that a fully pushed stick asks for. */
const REACH = 2;

/** The whole cells to walk for a push of the stick, as the camera sees them at this yaw. */
export function stickStep(x: number, y: number, yawDegrees: number): readonly [dx: number, dy: number] {
    const cos = Math.cos(yawDegrees * DEGREE);
    const sin = Math.sin(yawDegrees * DEGREE);
    return [Math.round(REACH * (x * cos + y * sin)), Math.round(REACH * (x * sin - y * cos))];
}
