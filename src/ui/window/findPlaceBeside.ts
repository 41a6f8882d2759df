export type Edges = Readonly<Record<'left' | 'top' | 'right' | 'bottom', number>>;
export type Side = 'left' | 'right' | 'above' | 'below';

export interface Size {
    readonly width: number;
    readonly height: number;
}

export interface Point {
    readonly left: number;
    readonly top: number;
}

/** How two boxes stand beside each other. */
export interface Neighbourhood {
    /** The sides to try, in this order. */
    readonly sides?: readonly Side[];
    readonly gap?: number;
}

/**
 * The difference up to which two places count as the same, because measured sizes can be a fraction of a pixel too
 * large.
 */
export const SLACK_PX = 0.5;
export const SIDES: readonly Side[] = ['right', 'left', 'below', 'above'];

export const overlap = (one: Edges, other: Edges): boolean =>
    one.right > other.left && one.left < other.right && one.bottom > other.top && one.top < other.bottom;

/** The place of a box that is as near to a point as the area allows. */
export const fitInto = (area: Edges, { left, top }: Point, { width, height }: Size): Point => ({
    left: Math.max(Math.min(left, area.right - width), area.left),
    top: Math.max(Math.min(top, area.bottom - height), area.top),
});

/** Returns the place for a box beside another one, on the first side that has room for it. */
export function findPlaceBeside(
    own: Size & Partial<Point>,
    other: Edges,
    area: Edges,
    { sides = SIDES, gap = 0 }: Neighbourhood = {},
): Point | undefined {
    const { left = other.left, top = other.top } = own;
    const places: Readonly<Record<Side, Point>> = {
        left: { left: other.left - gap - own.width, top },
        right: { left: other.right + gap, top },
        above: { left, top: other.top - gap - own.height },
        below: { left, top: other.bottom + gap },
    };
    for (const side of sides) {
        const axis = side === 'left' || side === 'right' ? 'left' : 'top';
        const place = fitInto(area, places[side], own);
        if (Math.abs(place[axis] - places[side][axis]) <= SLACK_PX) return place;
    }
    return undefined;
}
