/** A part of the page, in pixels. */
export interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
    /** How far a box may reach over the edge of this area, in pixels. The default is `RIM_PX`. */
    readonly rim?: number;
}

interface ScreenSize {
    readonly width: number;
    readonly height: number;
}

const GAP_PX = 2;
/** How far a box may reach over an area's edge, in pixels. The edge of an area has no words. */
const RIM_PX = 10;
/**
 * Weighs the two costs of a place: one pixel of distance counts as much as this many covered square pixels. A box that
 * is far away is hard to match with its speaker.
 */
const COVERED_PER_PX = 5;

/** The place that `findClearPlace` has found. Its next call overwrites it. */
export const clearPlace = { x: 0, y: 0 };

/** Measures how many square pixels of the areas a box covers. Stops as soon as there are more than `most`. */
function measureCovered(
    x: number,
    y: number,
    width: number,
    height: number,
    areas: readonly Area[],
    most: number,
): number {
    let covered = 0;
    for (const { left, top, right, bottom, rim = RIM_PX } of areas) {
        const sharedWidth = Math.min(x + width, right) - Math.max(x, left);
        const sharedHeight = Math.min(y + height, bottom) - Math.max(y, top);
        if (Math.min(sharedWidth, sharedHeight) > rim) covered += sharedWidth * sharedHeight;
        if (covered > most) break;
    }
    return covered;
}

/** Whether a box is wholly on the screen and covers none of the areas. */
export function isClear(
    x: number,
    y: number,
    width: number,
    height: number,
    areas: readonly Area[],
    screen: ScreenSize,
): boolean {
    const isOnScreen = x >= 0 && y >= 0 && x + width <= screen.width && y + height <= screen.height;
    return isOnScreen && measureCovered(x, y, width, height, areas, 0) === 0;
}

/**
 * Returns a place for the box along one axis: just before or just behind an area. The last index stands for the box's
 * own place.
 */
function findEdge(index: number, own: number, size: number, areas: readonly Area[], isAcross: boolean): number {
    if (index === 2 * areas.length) return own;
    const area = areas[index >> 1];
    if (index % 2 === 0) return (isAcross ? area.left : area.top) - size - GAP_PX;
    return (isAcross ? area.right : area.bottom) + GAP_PX;
}

/**
 * Finds where a box covers none of the areas: its own place, else one beside, above or under them. It covers a part of
 * them only if it would otherwise be far away. A box that is larger than the screen stays where it is.
 */
export function findClearPlace(
    x: number,
    y: number,
    width: number,
    height: number,
    areas: readonly Area[],
    screen: ScreenSize,
): void {
    clearPlace.x = x;
    clearPlace.y = y;
    if (measureCovered(x, y, width, height, areas, 0) === 0) return;
    // A box at the screen's edge is first moved wholly onto the screen. Only then can it fit above or below an area.
    const insideX = Math.max(0, Math.min(x, screen.width - width));
    let least = Number.POSITIVE_INFINITY;
    for (let column = 2 * areas.length; column >= 0; column--) {
        const toX = findEdge(column, insideX, width, areas, true);
        if (toX < 0 || toX + width > screen.width || Math.abs(toX - x) * COVERED_PER_PX >= least) continue;
        for (let row = 2 * areas.length; row >= 0; row--) {
            const toY = findEdge(row, y, height, areas, false);
            if (toY < 0 || toY + height > screen.height) continue;
            const wayCost = (Math.abs(toX - x) + Math.abs(toY - y)) * COVERED_PER_PX;
            if (wayCost >= least) continue;
            const cost = wayCost + measureCovered(toX, toY, width, height, areas, least - wayCost);
            if (cost >= least) continue;
            least = cost;
            clearPlace.x = toX;
            clearPlace.y = toY;
        }
    }
}
