import { KeyState } from '../../core/input/KeyState';

const TEXT_FIELD =
    'textarea,select,input:not([type="button"],[type="checkbox"],[type="radio"],[type="range"],[type="submit"])';

/** Keeps a key from every later handler and from the browser. Returns what `onKeyDown` returns for that. */
export function consumeKey(event: Event): false {
    event.stopImmediatePropagation();
    event.preventDefault();
    return false;
}

export const isTextField = (element: Element | null): element is HTMLElement =>
    element instanceof HTMLElement && (element.isContentEditable || element.matches(TEXT_FIELD));

/** The keyboard is in a field, of whichever window. */
export const isTyping = (): boolean => isTextField(KeyState.getDeepActiveElement());

/** Lets the player type into a field without setting off the game's keys. Escape goes on, so that windows close. */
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
