import { type Edges, overlap, type Point, type Size } from './findPlaceBeside';

/** The first corner of the screen in which a box covers none of the taken places, or undefined. */
export function findClearPlace(screen: Size, own: Size, taken: readonly Edges[]): Point | undefined {
    const [right, bottom] = [screen.width - own.width, screen.height - own.height];
    const corners = [0, bottom].flatMap((top) => [0, right].map((left) => ({ left, top })));
    return corners.find(({ left, top }) => {
        const box = { left, top, right: left + own.width, bottom: top + own.height };
        return !taken.some((edges) => overlap(box, edges));
    });
}
