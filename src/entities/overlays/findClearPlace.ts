/** A part of the page, in pixels. */
export interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
    /** So much of it may be covered, if not `RIM_PX`. */
    readonly rim?: number;
}

const GAP_PX = 2;
/** How far an area may be covered, in pixels. Its edge has no words. */
const RIM_PX = 10;
/** So many covered square pixels are as bad as being one pixel further away, where nobody sees whose box it is. */
const COVERED_PER_PX = 5;

/** The result of `findClearPlace`; the next call overwrites it. */
export const clearPlace = { x: 0, y: 0 };

/** Measures how much of the areas a box covers, in square pixels. More than `most` isn't measured to the end. */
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

/** The place before, at or behind an area, or the box's own place (the last index). */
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
    screen: { readonly width: number; readonly height: number },
): void {
    clearPlace.x = x;
    clearPlace.y = y;
    if (measureCovered(x, y, width, height, areas, 0) === 0) return;
    // Beside the screen's edge, a place over an area has room only once the box is wholly on the screen.
    const insideX = Math.max(0, Math.min(x, screen.width - width));
    let least = Number.POSITIVE_INFINITY;
    for (let column = 2 * areas.length; column >= 0; column--) {
        const toX = findEdge(column, insideX, width, areas, true);
        if (toX < 0 || toX + width > screen.width) continue;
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
