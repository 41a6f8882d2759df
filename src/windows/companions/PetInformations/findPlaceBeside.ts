/*
 * Finds a free place for a box that covers an obstacle. It builds four candidates in order of
 * preference and returns the first that lies wholly on the screen.
 */
import { clampTo } from '../../../ui/kit/clampTo';

const GAP = 8;

export type Edges = Readonly<Record<'left' | 'top' | 'right' | 'bottom', number>>;

/** Where a box goes to clear an obstacle: right, left, below or above it. Nowhere when it is clear or nothing fits. */
export function findPlaceBeside(
    box: Edges,
    obstacle: Edges,
    screen: { readonly width: number; readonly height: number },
): readonly [x: number, y: number] | undefined {
    const [width, height] = [box.right - box.left, box.bottom - box.top];
    const overlaps =
        box.right > obstacle.left &&
        box.left < obstacle.right &&
        box.bottom > obstacle.top &&
        box.top < obstacle.bottom;
    // A box without a size has nothing to move, and edges that only touch don't count as
    // overlapping.
    if (!width || !height || !overlaps) return undefined;
    // The inner maximum keeps the range valid when the box is wider than the screen.
    const ownX = clampTo(box.left, { min: 0, max: Math.max(0, screen.width - width) });
    const ownY = clampTo(box.top, { min: 0, max: Math.max(0, screen.height - height) });
    const places = [
        [obstacle.right + GAP, ownY],
        [obstacle.left - width - GAP, ownY],
        [ownX, obstacle.bottom + GAP],
        [ownX, obstacle.top - height - GAP],
    ] as const;
    return places.find(([x, y]) => x >= 0 && y >= 0 && x + width <= screen.width && y + height <= screen.height);
}
