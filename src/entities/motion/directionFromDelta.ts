const EIGHTH = Math.PI / 4;

/** The direction that looks along a way: 0 south, then clockwise to 7. */
export function directionFromDelta(dx: number, dy: number): number {
    if (dx === 0 && dy === 0) return 0;
    return Math.round(6 - Math.atan2(dy, dx) / EIGHTH) % 8;
}
