import { KeyState } from '../../core/input/KeyState';
import { compareHeights } from './layers';

/** A part of the page that receives key presses while it is shown. */
export interface KeyTaker {
    readonly element: HTMLElement;
    /** Whether this part gets a key before the field that has the keyboard, if the field lies inside it. */
    readonly isBeforeFields: boolean;
    /** Whether Enter and Escape stop here, even if they aren't used. */
    readonly isModal: boolean;
    /** Whether this part leaves Enter to the parts beneath, although it stops other keys. */
    readonly sparesEnter?: boolean;
    /**
     * Returning `false` cancels the browser's default action. A part that uses the key must also stop its propagation.
     */
    onKeyDown(event: KeyboardEvent): unknown;
}

const takers = new Set<KeyTaker>();
/**
 * For each key press, the parts that got it before the focused field did. They don't get it a second time, even if the
 * focus has changed.
 */
const servedBefore = new WeakMap<KeyboardEvent, readonly KeyTaker[]>();

const endsAt = ({ isModal, sparesEnter }: KeyTaker, { keyCode, key }: KeyboardEvent): boolean =>
    isModal && (keyCode === KeyState.ENTER ? !sparesEnter : keyCode === KeyState.ESCAPE || key === 'Escape');

/** The focused element and all elements around it, across shadow roots. */
function findFocusPath(): ReadonlySet<Node> {
    const path = new Set<Node>();
    let node: Node | null = KeyState.getDeepActiveElement();
    while (node && node !== document.body) {
        path.add(node);
        node = node instanceof ShadowRoot ? node.host : node.parentNode;
    }
    return path;
}

function offer(event: KeyboardEvent, candidates: readonly KeyTaker[]): void {
    for (const taker of candidates) {
        // An earlier part may have closed this one.
        if (takers.has(taker) && taker.onKeyDown(event) === false) event.preventDefault();
        if (event.cancelBubble || endsAt(taker, event)) return;
    }
}

function onCapture(event: KeyboardEvent): void {
    const path = findFocusPath();
    const focused = [...takers].filter(({ element, isBeforeFields }) => isBeforeFields && path.has(element));
    servedBefore.set(event, focused);
    offer(event, focused);
}

function onBubble(event: KeyboardEvent): void {
    const served = servedBefore.get(event) ?? [];
    if (served.some((taker) => endsAt(taker, event))) return;
    const path = findFocusPath();
    // If two parts are at the same height, the later one is on top.
    const rest = [...takers]
        .filter((taker) => !served.includes(taker))
        .reverse()
        .sort((one, other) => compareHeights(one.element, other.element));
    const hasFocus = ({ element }: KeyTaker) => path.has(element);
    offer(event, [...rest.filter(hasFocus), ...rest.filter((taker) => !hasFocus(taker))]);
}

/**
 * Sends key presses to the window with the focus, then to the others from top to bottom, until one uses the key.
 * Returns a function that ends it.
 */
export function routeKeysTo(taker: KeyTaker): () => void {
    if (takers.size === 0) {
        window.addEventListener('keydown', onCapture, { capture: true });
        window.addEventListener('keydown', onBubble);
    }
    takers.add(taker);
    return () => {
        if (!takers.delete(taker) || takers.size > 0) return;
        window.removeEventListener('keydown', onCapture, { capture: true });
        window.removeEventListener('keydown', onBubble);
    };
}
