import type { MagnetFlags } from './windowTypes';

const SNAP_DISTANCE = 10;

export interface WindowBox {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
}

export interface DraggedBox {
    x: number;
    y: number;
    readonly width: number;
    readonly height: number;
}

interface Size {
    readonly width: number;
    readonly height: number;
}

const isNear = (distance: number): boolean => Math.abs(distance) < SNAP_DISTANCE;

/** Whether two ranges overlap, or lie at most the snap distance apart. */
const spansMeet = (start: number, end: number, otherStart: number, otherEnd: number): boolean =>
    end >= otherStart - SNAP_DISTANCE && otherEnd >= start - SNAP_DISTANCE;

/** Moves the box to screen edges that are near, and marks these edges. */
export function snapToScreen(box: DraggedBox, screen: Size, magnet: MagnetFlags): void {
    const { width, height } = box;
    magnet.LEFT = isNear(box.x);
    if (magnet.LEFT) box.x = 0;
    magnet.TOP = isNear(box.y);
    if (magnet.TOP) box.y = 0;
    magnet.RIGHT = isNear(box.x + width - screen.width);
    if (magnet.RIGHT) box.x = screen.width - width;
    magnet.BOTTOM = isNear(box.y + height - screen.height);
    if (magnet.BOTTOM) box.y = screen.height - height;
}

/**
 * The nearest target within the snap distance, or else the position itself. If two are equally near, the first one
 * counts.
 */
function findNearest(position: number, targets: readonly number[]): number {
    let nearest = position;
    let bestDistance = SNAP_DISTANCE + 1;
    for (const target of targets) {
        const distance = Math.abs(target - position);
        if (distance >= bestDistance) continue;
        bestDistance = distance;
        nearest = target;
    }
    return nearest;
}

/** Moves the box to the edges of other windows. It doesn't move in a direction in which it sticks to a screen edge. */
export function snapToWindows(box: DraggedBox, others: readonly WindowBox[], magnet: Readonly<MagnetFlags>): void {
    const { x, y, width, height } = box;
    if (!magnet.LEFT && !magnet.RIGHT) {
        const beside = others.filter(({ top, bottom }) => spansMeet(y, y + height, top, bottom));
        box.x = findNearest(
            x,
            beside.flatMap(({ left, right }) => [left, right, left - width, right - width]),
        );
    }
    if (!magnet.TOP && !magnet.BOTTOM) {
        const stacked = others.filter(({ left, right }) => spansMeet(x, x + width, left, right));
        box.y = findNearest(
            y,
            stacked.flatMap(({ top, bottom }) => [top, bottom, top - height, bottom - height]),
        );
    }
}
