import { KeyState } from '../../core/input/KeyState';

const TEXT_FIELD =
    'textarea,select,input:not([type="button"],[type="checkbox"],[type="radio"],[type="range"],[type="submit"])';

/** The presses of Escape that have closed something and still go on to the other handlers. */
const usedEscapes = new WeakSet<KeyboardEvent>();

/** Whether this is a press of Escape that has closed nothing yet. One press closes only one window. */
export const isEscape = (event: KeyboardEvent): boolean =>
    (event.keyCode === KeyState.ESCAPE || event.key === 'Escape') && !usedEscapes.has(event);

/**
 * Notes that a press of Escape has closed something. Other handlers still get the key, but `isEscape` is then false.
 * Returns the value that `onKeyDown` must return.
 */
export function takeEscape(event: KeyboardEvent): false {
    usedEscapes.add(event);
    event.preventDefault();
    return false;
}

/** Stops a key press for all other handlers and the browser. Returns the value that `onKeyDown` must return. */
export function consumeKey(event: Event): false {
    event.stopImmediatePropagation();
    event.preventDefault();
    return false;
}

export const isTextField = (element: Element | null): element is HTMLElement =>
    element instanceof HTMLElement && (element.isContentEditable || element.matches(TEXT_FIELD));

/** Whether the player types into a field of any window. */
export const isTyping = (): boolean => isTextField(KeyState.getDeepActiveElement());

/**
 * Keeps keys that are typed into a field from triggering the game's shortcuts. Escape still works, so that windows
 * close.
 */
export function keepTypedKeys(field: HTMLElement, onEnter?: () => void): void {
    field.dataset.noDrag = '';
    field.addEventListener('keydown', (event) => {
        if (event.keyCode === KeyState.ESCAPE) return;
        event.stopPropagation();
        if (event.keyCode !== KeyState.ENTER || !onEnter) return;
        event.preventDefault();
        onEnter();
    });
}
