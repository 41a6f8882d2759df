/** A part of the page, in pixels. */
export interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
}

const GAP_PX = 2;
/** How far an area may be covered, in pixels. Its edge has no words. */
const RIM_PX = 10;

/** The result of `findClearPlace`; the next call overwrites it. */
export const clearPlace = { x: 0, y: 0 };

function isClear(x: number, y: number, width: number, height: number, areas: readonly Area[]): boolean {
    for (const { left, top, right, bottom } of areas) {
        const shared = Math.min(x + width - left, right - x, y + height - top, bottom - y);
        if (shared > RIM_PX) return false;
    }
    return true;
}

/**
 * Finds where a box covers none of the areas: its own place, else the nearest one beside or under an area. Without any
 * on the screen it stays where it is.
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
    if (isClear(x, y, width, height, areas)) return;
    // Beside the screen's edge, a place under an area has room only once the box is wholly on the screen.
    const insideX = Math.max(0, Math.min(x, screen.width - width));
    let shortest = Number.POSITIVE_INFINITY;
    for (const { left, right, bottom } of areas) {
        for (let side = 0; side < 3; side++) {
            const toX = side === 0 ? left - width - GAP_PX : side === 1 ? right + GAP_PX : insideX;
            const toY = side === 2 ? bottom + GAP_PX : y;
            const way = Math.abs(toX - x) + Math.abs(toY - y);
            if (way >= shortest || toX < 0 || toX + width > screen.width || toY + height > screen.height) continue;
            if (!isClear(toX, toY, width, height, areas)) continue;
            shortest = way;
            clearPlace.x = toX;
            clearPlace.y = toY;
        }
    }
}
