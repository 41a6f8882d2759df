/**
 * What lies over what on the page, from the bottom up. Whatever opens takes its place here and nowhere else:
 *
 *     0     the scene, with names and bars over it
 *     30    signs over the scene
 *     38    what catches a press beside an input box
 *     40    the phone's controls, with bars and notices up to 49
 *     50    windows, boxes, and the phone's dialogs, menus and frames: what was opened or pressed last is on top
 *     999   the screens that hide a map while it loads
 *     5000  what must never be covered: a lost connection, a check against bots
 *     9000  what follows the pointer
 */
export const Layer = { SIGNS: 30, CATCH: 38, CONTROLS: 40, OPENED: 50, UNCOVERED: 5000 } as const;

export type OpenLayer = typeof Layer.OPENED | typeof Layer.UNCOVERED;

/** What is open, with the layer that it belongs to. */
const opened = new Map<HTMLElement, OpenLayer>();

const getHeight = ({ style }: HTMLElement): number => Number.parseInt(style.zIndex, 10);

/** The others of a layer from the bottom up. An element that was taken out of the page by hand is forgotten. */
function listOthers(element: HTMLElement | undefined, layer: OpenLayer): HTMLElement[] {
    for (const other of opened.keys()) if (!other.isConnected) opened.delete(other);
    return [...opened]
        .filter(([other, itsLayer]) => other !== element && itsLayer === layer && getHeight(other) >= layer)
        .map(([other]) => other)
        .sort((one, other) => getHeight(one) - getHeight(other));
}

/** Puts an element of the page on top of its layer, and packs the others, so that the numbers do not grow for ever. */
export function placeOnTop(element: HTMLElement, layer: OpenLayer = Layer.OPENED): void {
    const others = listOthers(element, layer);
    for (const [index, other] of others.entries()) other.style.zIndex = String(layer + index);
    element.style.zIndex = String(layer + others.length);
    opened.set(element, layer);
}

/** Brings back what every map has, beneath what has stayed open since the last one. */
export function openBeneath(open: () => void): void {
    const stayed = listOthers(undefined, Layer.OPENED);
    open();
    for (const element of stayed) if (element.isConnected) placeOnTop(element);
}

/** The element gives up its place. */
export function leaveLayer(element: HTMLElement): void {
    opened.delete(element);
}

/** Orders elements as they lie, the topmost first. What is out of sight comes last. */
export function compareHeights(one: HTMLElement, other: HTMLElement): number {
    const [height, otherHeight] = [one, other].map((element) =>
        element.getClientRects().length > 0 ? getHeight(element) || 0 : -1,
    );
    return otherHeight - height;
}
