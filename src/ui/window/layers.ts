import { listen } from '../../core/listen';
import { isLaidOut } from './elementStyle';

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
 *
 * What the player hasn't asked for takes presses only after a while, wherever it lies (`openUnasked`, `openBeneath`).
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

/** How something comes onto the screen. */
interface Opening {
    /** Whether it goes beneath all that the player uses. */
    readonly isBeneath: boolean;
    /** Whether the player hasn't asked for it, and may be about to press on what it covers. */
    readonly isUnasked: boolean;
}

const opened = new Map<HTMLElement, Place>();
/** The places as they were when the player began the present press, which may itself bring a window to the front. */
let openedAtPress: ReadonlyMap<HTMLElement, Place> = opened;
/** The places of windows that were removed together with their map. */
const placesBefore = new WeakMap<HTMLElement, Place>();
/** For each message or question, the window that it is about, if there is one. */
const messages = new Map<HTMLElement, HTMLElement | undefined>();

let turnCount = 0;
let opening: Opening = { isBeneath: false, isUnasked: false };

const comparePlaces = (one: Place, other: Place): number =>
    one.layer - other.layer || Number(one.isInUse) - Number(other.isInUse) || one.turn - other.turn;

const getHeight = ({ style }: HTMLElement): number => Number.parseInt(style.zIndex, 10);

/**
 * Numbers the elements of a layer anew, because their `z-index` would otherwise grow without end. Elements that other
 * code has taken out of the page are forgotten.
 */
function arrange(layer: OpenLayer): void {
    for (const element of opened.keys()) if (!element.isConnected) leaveLayer(element);
    // An element whose own code has put it below its layer stays there.
    const places = [...opened].filter(([element, place]) => place.layer === layer && !(getHeight(element) < layer));
    places.sort(([, one], [, other]) => comparePlaces(one, other));
    for (const [index, [{ style }]] of places.entries()) {
        const height = String(layer + index);
        if (style.zIndex !== height) style.zIndex = height;
    }
}

/** Whether an element is a question or a message that is about no window. */
const isQuestion = (element: HTMLElement): boolean => messages.has(element) && !messages.get(element);

/** The messages about an element, and those about these messages. */
const listMessages = (element: HTMLElement): HTMLElement[] =>
    [...messages].flatMap(([message, window]) => (window === element ? [message, ...listMessages(message)] : []));

const compareOpened = (one: HTMLElement, other: HTMLElement): number =>
    comparePlaces(opened.get(one)!, opened.get(other)!);

/**
 * Lists the questions that stay above an element that comes to the front: if it is open already, those that lay above
 * it, and if it opens unasked, those that no window covers. A covered question stays beneath: it would rise under the
 * pointer that is just pressing a window, which would then get no click.
 */
function listQuestionsAbove(element: HTMLElement, layer: OpenLayer): HTMLElement[] {
    const isOpen = opened.has(element);
    if (isQuestion(element) || !(isOpen || opening.isUnasked)) return [];
    const others = [...opened.keys()].filter((other) => opened.get(other)?.layer === layer);
    const windows = isOpen ? [element] : others.filter((other) => isLaidOut(other) && !isQuestion(other));
    const isAbove = (question: HTMLElement) => windows.every((window) => compareOpened(question, window) > 0);
    return others.filter(isQuestion).filter(isAbove);
}

/** Lists what stays above an element that comes to the front, from the lowest up: messages about it, and questions. */
function listFollowers(element: HTMLElement, layer: OpenLayer): HTMLElement[] {
    const messagesAboutIt = listMessages(element).filter((message) => opened.get(message)?.layer === layer);
    return [...messagesAboutIt, ...listQuestionsAbove(element, layer)].sort(compareOpened);
}

/** Puts an element of the page on top of its layer, or within `openBeneath` beneath what the player uses. */
export function placeOnTop(element: HTMLElement, layer: OpenLayer = Layer.OPENED): void {
    const { isBeneath } = opening;
    const place = isBeneath ? (opened.get(element) ?? placesBefore.get(element)) : undefined;
    const followers = isBeneath ? [] : listFollowers(element, layer);
    placesBefore.delete(element);
    if (getHeight(element) < layer) element.style.zIndex = String(layer);
    opened.set(element, place ?? { layer, turn: ++turnCount, isInUse: !isBeneath });
    for (const follower of followers) opened.set(follower, { layer, turn: ++turnCount, isInUse: true });
    arrange(layer);
}

/** Puts an element above the map and the phone's controls, and beneath everything that is open. */
export function placeBeneathAll(element: HTMLElement): void {
    element.style.zIndex = String(Layer.OPENED);
    opened.set(element, { layer: Layer.OPENED, turn: 0, isInUse: false });
    arrange(Layer.OPENED);
}

function openAs<Result>(way: Partial<Opening>, open: () => Result): Result {
    const before = opening;
    opening = { ...before, ...way };
    try {
        return open();
    } finally {
        opening = before;
    }
}

/** Whether what opens now does so without the player having asked for it. */
export const isUnasked = (): boolean => opening.isUnasked;

/**
 * Runs a function that opens something on top without the player having asked for it, such as a question from another
 * player. At first, it takes no presses and no keys (`holdBack`).
 */
export const openUnasked = <Result>(open: () => Result): Result => openAs({ isUnasked: true }, open);

/**
 * Opens something in the way of `openUnasked`, but beneath all that the player uses. Something that is already open keeps
 * its place, and something that was open on the last map gets its old place again.
 */
export const openBeneath = (open: () => void): void => openAs({ isBeneath: true, isUnasked: true }, open);

/**
 * Runs a function that brings the windows of a map, in the same places as `openBeneath`. They take presses at once: the
 * player knows them, and there was no map to press on before.
 */
export const openWithMap = (open: () => void): void => openAs({ isBeneath: true, isUnasked: false }, open);

/**
 * Stores the order of the windows. To be called before they are removed with their map, so that those that open again
 * by themselves lie as before.
 */
export function rememberPlaces(): void {
    for (const [element, place] of opened) placesBefore.set(element, place);
}

/**
 * Keeps a message above the window that it is about, even when that window is pressed. Without such a window, no press
 * on any window covers it: a box that blocks the map must stay in sight. Only windows that the player opens later lie
 * above it.
 */
export function keepAbove(message: HTMLElement, window?: HTMLElement): void {
    messages.set(message, window);
}

export function leaveLayer(element: HTMLElement): void {
    opened.delete(element);
    messages.delete(element);
}

/** The element itself, or the window inside which it lies. */
function findOutermost(element: HTMLElement): HTMLElement {
    const root = element.getRootNode();
    return root instanceof ShadowRoot ? findOutermost(root.host as HTMLElement) : element;
}

/**
 * Sorts elements by height, topmost first. An element inside a window is as high as that window, and comes before it.
 * Hidden ones come last.
 */
export function compareHeights(one: HTMLElement, other: HTMLElement): number {
    const [height, otherHeight] = [one, other].map((element) =>
        element.getClientRects().length > 0 ? getHeight(findOutermost(element)) || 0 : -1,
    );
    return otherHeight - height || Number(findOutermost(one) === one) - Number(findOutermost(other) === other);
}

/** Starts to remember the order of the windows at each press, for `wasCoveredAt`. */
export function watchPresses(): void {
    const remember = () => {
        openedAtPress = new Map(opened);
    };
    for (const type of ['pointerdown', 'mousedown', 'keydown']) listen(window, type, remember, { capture: true });
}

/**
 * Whether another window lay over this point of a window when the player began the present press. Messages that no press
 * on the window would cover don't count.
 */
export function wasCoveredAt(element: HTMLElement, x: number, y: number): boolean {
    const window = findOutermost(element);
    let cover = document.elementFromPoint(x, y) as HTMLElement | null;
    while (cover && !opened.has(cover)) cover = cover.parentElement;
    if (!cover || (messages.has(cover) && (messages.get(cover) ?? window) === window)) return false;
    const [own, other] = [window, cover].map((part) => openedAtPress.get(part));
    return own !== undefined && own.layer === other?.layer && comparePlaces(own, other) < 0;
}
