import { KeyState } from '../../core/input/KeyState';
import { compareHeights } from './layers';

/** Something on the page that takes key presses while it is shown. */
export interface KeyTaker {
    readonly element: HTMLElement;
    /** While the keyboard is in it, it sees a key before its own fields do. */
    readonly isBeforeFields: boolean;
    /** Enter and Escape go no further down than here, whether it has a use for them or not. */
    readonly isModal: boolean;
    /** But for Enter, which it leaves to what lies beneath. */
    readonly sparesEnter?: boolean;
    /** `false` cancels what the browser would do with the key; whoever uses a key up stops its propagation. */
    onKeyDown(event: KeyboardEvent): unknown;
}

const takers = new Set<KeyTaker>();
/** Who has seen a key before the fields did: it is not theirs a second time, wherever the focus is by then. */
const servedBefore = new WeakMap<KeyboardEvent, readonly KeyTaker[]>();

const endsAt = ({ isModal, sparesEnter }: KeyTaker, { keyCode, key }: KeyboardEvent): boolean =>
    isModal && (keyCode === KeyState.ENTER ? !sparesEnter : keyCode === KeyState.ESCAPE || key === 'Escape');

/** The focused element and all that it lies in, through the windows' roots. */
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
        // An earlier one may have closed it.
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
    // Of two that lie on the same height the later one is on top.
    const rest = [...takers]
        .filter((taker) => !served.includes(taker))
        .reverse()
        .sort((one, other) => compareHeights(one.element, other.element));
    const hasFocus = ({ element }: KeyTaker) => path.has(element);
    offer(event, [...rest.filter(hasFocus), ...rest.filter((taker) => !hasFocus(taker))]);
}

/**
 * Keys go to the window that has the focus, then to the others from the topmost down, until one uses the key up.
 * Returns the way to end it.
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
