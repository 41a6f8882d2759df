/**
 * The layers of the page, from the bottom up. Only this module decides on which layer, and where in it, something
 * opens:
 *
 *     0     the scene, with names and bars over it
 *     30    signs over the scene
 *     38    what catches a press beside an input box
 *     40    the phone's controls, with bars and notices up to 49
 *     50    windows, boxes, and the phone's dialogs, menus and frames
 *     999   the screens that hide a map while it loads
 *     5000  what must never be covered: a lost connection, a check against bots
 *     9000  what follows the pointer
 *
 * Among the open windows, the one that the player has opened or pressed last is on top. Questions, and windows that
 * answer a press, also open on top. A window that opens by itself goes beneath all windows that the player is using
 * (`openBeneath`), and a message stays above the window that it is about (`keepAbove`).
 */
export const Layer = { SIGNS: 30, CATCH: 38, CONTROLS: 40, OPENED: 50, UNCOVERED: 5000 } as const;

export type OpenLayer = typeof Layer.OPENED | typeof Layer.UNCOVERED;

interface Place {
    readonly layer: OpenLayer;
    /** Each element that is opened or pressed gets a higher number than all before it. */
    readonly turn: number;
    /** Whether the player has opened or pressed the element, or it answers a press of the player. */
    readonly isInUse: boolean;
}

const opened = new Map<HTMLElement, Place>();
/** The places of windows that were removed together with their map. */
const placesBefore = new WeakMap<HTMLElement, Place>();
/** For each message or question, the window that it is about, if there is one. */
const messages = new Map<HTMLElement, HTMLElement | undefined>();

let turnCount = 0;
let isOpeningByItself = false;

const getHeight = ({ style }: HTMLElement): number => Number.parseInt(style.zIndex, 10);

/**
 * Numbers the elements of a layer anew, because their `z-index` would otherwise grow without end. Elements that other
 * code has taken out of the page are forgotten.
 */
function arrange(layer: OpenLayer): void {
    for (const element of opened.keys()) if (!element.isConnected) leaveLayer(element);
    // An element whose own code has put it below its layer stays there.
    const places = [...opened].filter(([element, place]) => place.layer === layer && !(getHeight(element) < layer));
    places.sort(([, one], [, other]) => Number(one.isInUse) - Number(other.isInUse) || one.turn - other.turn);
    for (const [index, [{ style }]] of places.entries()) {
        const height = String(layer + index);
        if (style.zIndex !== height) style.zIndex = height;
    }
}

/** Puts an element of the page on top of its layer, or within `openBeneath` beneath what the player uses. */
export function placeOnTop(element: HTMLElement, layer: OpenLayer = Layer.OPENED): void {
    const place = isOpeningByItself ? (opened.get(element) ?? placesBefore.get(element)) : undefined;
    placesBefore.delete(element);
    if (getHeight(element) < layer) element.style.zIndex = String(layer);
    const isPressedWindow = opened.has(element) && !messages.has(element);
    opened.set(element, place ?? { layer, turn: ++turnCount, isInUse: !isOpeningByItself });
    for (const [message, window] of messages) {
        if (window ? window === element : isPressedWindow) placeOnTop(message, opened.get(message)?.layer);
    }
    arrange(layer);
}

/**
 * Runs a function that opens something without the player having asked for it. What it opens goes beneath all that the
 * player uses. Something that is already open keeps its place, and something that was open on the last map gets its old
 * place again.
 */
export function openBeneath(open: () => void): void {
    const wasOpeningByItself = isOpeningByItself;
    isOpeningByItself = true;
    try {
        open();
    } finally {
        isOpeningByItself = wasOpeningByItself;
    }
}

/**
 * Stores the order of the windows. To be called before they are removed with their map, so that those that open again
 * by themselves lie as before.
 */
export function rememberPlaces(): void {
    for (const [element, place] of opened) placesBefore.set(element, place);
}

/**
 * Keeps a message above the window that it is about, even when that window is pressed. Without such a window, no press
 * on any window covers it: a box that blocks the map must stay in sight. Only windows that open later lie above it.
 */
export function keepAbove(message: HTMLElement, window?: HTMLElement): void {
    messages.set(message, window);
}

export function leaveLayer(element: HTMLElement): void {
    opened.delete(element);
    messages.delete(element);
}

/** Sorts elements by height, topmost first. Hidden ones come last. */
export function compareHeights(one: HTMLElement, other: HTMLElement): number {
    const [height, otherHeight] = [one, other].map((element) =>
        element.getClientRects().length > 0 ? getHeight(element) || 0 : -1,
    );
    return otherHeight - height;
}
