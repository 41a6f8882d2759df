import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';

// Corrects differences between on-screen keyboards and real ones for all fields of the page. So windows always get an
// Enter key, and texts without extra spaces.

const LINE_BREAKS = ['insertLineBreak', 'insertParagraph'];
/** The types of fields whose text is trimmed. Passwords stay as they were typed. */
const LINES_OF_TEXT = ['text', 'search', 'email', 'url'];

/** The code of the last key. An on-screen keyboard usually reports 229 for every key. */
let lastKeyCode = 0;
let lastTypedInto: EventTarget | undefined;

const findField = (event: Event): EventTarget | undefined => event.composedPath()[0];

const isSingleLine = (field: EventTarget | undefined): field is HTMLElement =>
    field instanceof HTMLInputElement || (field instanceof HTMLElement && field.isContentEditable);

/** Removes the space that the keyboard adds after each completed word. */
function tidy(field: EventTarget | undefined): void {
    if (!(field instanceof HTMLInputElement) || !LINES_OF_TEXT.includes(field.type)) return;
    const text = field.value.replaceAll('\u00a0', ' ').trimEnd();
    if (text !== field.value) field.value = text;
}

function onKeyDown(event: KeyboardEvent): void {
    lastKeyCode = event.keyCode;
    if (lastKeyCode === KeyState.ENTER) tidy(findField(event));
}

/** Turns a line break from an on-screen keyboard into an Enter key. A field of one line can't contain one. */
function onBeforeInput(event: InputEvent): void {
    const field = findField(event);
    if (event.isComposing || !LINE_BREAKS.includes(event.inputType) || !isSingleLine(field)) return;
    // This is a real Enter key that no window has used. In a form, the browser handles it.
    if (lastKeyCode === KeyState.ENTER && field instanceof HTMLInputElement) return;
    event.preventDefault();
    // No Enter key is sent after a real one, nor for an empty text, where it would close the chat's field.
    if (lastKeyCode === KeyState.ENTER || (field.isContentEditable && !field.textContent?.trim())) return;
    const key = { key: 'Enter', keyCode: KeyState.ENTER, which: KeyState.ENTER };
    const isFree = field.dispatchEvent(
        new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true, composed: true }),
    );
    lastKeyCode = 0;
    if (isFree && field instanceof HTMLInputElement) field.form?.requestSubmit();
}

/**
 * Trims the field before a click. When a tap on a window's button takes the focus from its field, the page gets no
 * event.
 */
function onClick(event: MouseEvent): void {
    if (findField(event) !== lastTypedInto) tidy(lastTypedInto);
}

/** Starts listening. Must be called before any window does. */
export function watchTextFields(): void {
    listen<KeyboardEvent>(window, 'keydown', onKeyDown, { capture: true });
    listen<InputEvent>(window, 'beforeinput', onBeforeInput, { capture: true });
    listen(window, 'focusout', (event) => tidy(findField(event)), { capture: true });
    const onInput = (event: Event) => {
        lastTypedInto = findField(event);
    };
    listen(window, 'input', onInput, { capture: true });
    listen<MouseEvent>(window, 'click', onClick, { capture: true });
}
