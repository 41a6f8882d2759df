import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';

// What a keyboard on the screen does otherwise than one with keys, put right for every field of the page, so that windows
// only ever see an Enter key and text without stray blanks.

const LINE_BREAKS = ['insertLineBreak', 'insertParagraph'];
/** Passwords stay as they were typed. */
const LINES_OF_TEXT = ['text', 'search', 'email', 'url'];

/** The last key that was pressed by its code; a keyboard on the screen mostly says 229, whichever it was. */
let lastKeyCode = 0;
let lastTypedInto: EventTarget | undefined;

const findField = (event: Event): EventTarget | undefined => event.composedPath()[0];

const isSingleLine = (field: EventTarget | undefined): field is HTMLElement =>
    field instanceof HTMLInputElement || (field instanceof HTMLElement && field.isContentEditable);

/** The keyboard puts a blank after each word that it completes. */
function tidy(field: EventTarget | undefined): void {
    if (!(field instanceof HTMLInputElement) || !LINES_OF_TEXT.includes(field.type)) return;
    const text = field.value.replaceAll('\u00a0', ' ').trimEnd();
    if (text !== field.value) field.value = text;
}

function onKeyDown(event: KeyboardEvent): void {
    lastKeyCode = event.keyCode;
    if (lastKeyCode === KeyState.ENTER) tidy(findField(event));
}

/** The screen's Enter key arrives as a line break, for which a field of one line has no place. */
function onBeforeInput(event: InputEvent): void {
    const field = findField(event);
    if (event.isComposing || !LINE_BREAKS.includes(event.inputType) || !isSingleLine(field)) return;
    // An Enter key that no window has used up comes by here as well; in a form it is the browser's.
    if (lastKeyCode === KeyState.ENTER && field instanceof HTMLInputElement) return;
    event.preventDefault();
    // With nothing to send, the chat would put its field away.
    if (lastKeyCode === KeyState.ENTER || (field.isContentEditable && !field.textContent?.trim())) return;
    const key = { key: 'Enter', keyCode: KeyState.ENTER, which: KeyState.ENTER };
    const isFree = field.dispatchEvent(
        new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true, composed: true }),
    );
    lastKeyCode = 0;
    if (isFree && field instanceof HTMLInputElement) field.form?.requestSubmit();
}

/** The page does not hear of a focus that goes from a field to the window around it, as by a tap on the window's OK. */
function onClick(event: MouseEvent): void {
    if (findField(event) !== lastTypedInto) tidy(lastTypedInto);
}

/** Starts to listen, before any window does. */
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
