import { KeyState } from '../../core/input/KeyState';
import { consumeKey, isEscape, isTyping, takeEscape } from '../kit/keys';
import { isLaidOut } from './elementStyle';
import { isHeldBack } from './holdBack';
import { compareHeights } from './layers';

/** A part of the page that receives key presses while it is shown. */
export interface KeyTaker {
    readonly element: HTMLElement;
    /** Whether this part gets a key before the text field that the player types into, if that field lies inside it. */
    readonly isBeforeFields: boolean;
    /** Whether this part never has the focus. With `isBeforeFields`, it then gets a key before the part that has it. */
    readonly isFocusless?: boolean;
    /** Whether Enter and Escape are kept from the parts after this one, even if this part doesn't use them. */
    readonly isModal: boolean;
    /** Whether the parts after this one get Enter, although `isModal` keeps Escape from them. */
    readonly sparesEnter?: boolean;
    /** Whether no key at all gets to what lies beneath this part, not even to a field that has the focus there. */
    readonly keepsAllKeys?: boolean;
    /**
     * Returning `false` cancels the browser's default action. A part that uses the key must also stop its propagation.
     */
    onKeyDown(event: KeyboardEvent): unknown;
    /** Whether "Back" passes over this part: a screen that nothing lies behind. Escape on a keyboard reaches it. */
    readonly ignoresBack?: boolean;
    /**
     * Presses this part's own Close or Cancel, and returns whether it has one. "Back" does this if the part makes no use
     * of Escape.
     */
    pressClose?(): boolean;
}

const takers = new Set<KeyTaker>();
/**
 * For each key press, the parts that got it before the focused field did. They don't get it a second time, even if the
 * focus has changed.
 */
const servedBefore = new WeakMap<KeyboardEvent, readonly KeyTaker[]>();
/** The presses of Escape that `pressBack` has made for a player who goes "Back". */
const backPresses = new WeakSet<KeyboardEvent>();

/** Whether a press of Escape was made by `pressBack`, and not by the player on a keyboard. */
export const isBack = (event: KeyboardEvent): boolean => backPresses.has(event);

const endsAt = ({ isModal, sparesEnter }: KeyTaker, event: KeyboardEvent): boolean =>
    isModal && (event.keyCode === KeyState.ENTER ? !sparesEnter : isEscape(event));

/** All parts that take keys now, the latest first. */
const listTakers = (): KeyTaker[] => [...takers].reverse().filter(({ element }) => !isHeldBack(element));

/**
 * All parts that keys can reach now, from top to bottom. If two are at the same height, the later one is on top. A part
 * that keeps all keys is the last.
 */
function listFromTop(): KeyTaker[] {
    const takers = listTakers().sort((one, other) => compareHeights(one.element, other.element));
    const last = takers.findIndex(({ keepsAllKeys }) => keepsAllKeys);
    return last < 0 ? takers : takers.slice(0, last + 1);
}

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

/**
 * Whether the part gets this key first if it has the focus. Escape closes what lies on top, unless the player types into
 * a field.
 */
const goesToFocus = (event: KeyboardEvent, taker: KeyTaker): boolean =>
    !isEscape(event) || isTyping() || taker === listFromTop()[0];

function offer(event: KeyboardEvent, candidates: readonly KeyTaker[]): void {
    for (const taker of candidates) {
        // A part that an earlier one has just closed gets no key.
        if (!takers.has(taker)) continue;
        if (isBack(event) && (taker.ignoresBack || !isLaidOut(taker.element))) continue;
        if (taker.onKeyDown(event) === false) event.preventDefault();
        if (isBack(event) && !event.defaultPrevented && taker.pressClose?.()) consumeKey(event);
        if (event.cancelBubble || endsAt(taker, event)) return;
    }
}

function onCapture(event: KeyboardEvent): void {
    const path = findFocusPath();
    const reached = listFromTop();
    const hasFocus = ({ element }: KeyTaker) => path.has(element);
    if (reached.at(-1)?.keepsAllKeys && !reached.some(hasFocus) && listTakers().some(hasFocus)) {
        // The focus stays beneath, so that the player can go on typing there afterwards.
        offer(event, reached);
        event.stopImmediatePropagation();
        const { keyCode } = event;
        const pressesButton = keyCode === KeyState.ENTER || keyCode === KeyState.SPACE;
        if (pressesButton || (isTyping() && keyCode !== KeyState.TAB)) event.preventDefault();
        return;
    }
    const first = listTakers().filter(
        (taker) =>
            reached.includes(taker) &&
            taker.isBeforeFields &&
            (taker.isFocusless || (hasFocus(taker) && goesToFocus(event, taker))),
    );
    servedBefore.set(event, first);
    offer(event, first);
}

function onBubble(event: KeyboardEvent): void {
    const served = servedBefore.get(event) ?? [];
    if (served.some((taker) => endsAt(taker, event))) return;
    const path = findFocusPath();
    const rest = listFromTop().filter((taker) => !served.includes(taker));
    const isAhead = (taker: KeyTaker) => path.has(taker.element) && goesToFocus(event, taker);
    offer(event, [...rest.filter(isAhead), ...rest.filter((taker) => !isAhead(taker))]);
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

/**
 * Lets Escape and "Back" close something that is no window. With `isBeforeFields`, they do so also while the player types
 * there. Returns a function that ends this.
 */
export function closeByEscape(element: HTMLElement, close: () => void, isBeforeFields = false): () => void {
    const onKeyDown = (event: KeyboardEvent): boolean => {
        if (!isEscape(event)) return true;
        close();
        return takeEscape(event);
    };
    return routeKeysTo({ element, isBeforeFields, isModal: false, onKeyDown });
}

/**
 * Presses Escape for a player who goes "Back". It reaches only what is on the screen, so it closes something and opens no
 * menu. Returns whether it has done anything.
 */
export function pressBack(): boolean {
    const options = { key: 'Escape', keyCode: KeyState.ESCAPE, bubbles: true, cancelable: true, composed: true };
    const press = new KeyboardEvent('keydown', options);
    backPresses.add(press);
    return !(KeyState.getDeepActiveElement() ?? document.body).dispatchEvent(press);
}
