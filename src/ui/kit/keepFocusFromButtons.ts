import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { isTextField } from './keys';

/** Whether the last press came from a mouse. A tap also causes a `mousedown`. */
let isMouse = false;

function watchPointer({ pointerType }: PointerEvent): void {
    isMouse = pointerType === 'mouse';
}

function onMouseDown(event: MouseEvent): void {
    const button = event.composedPath().find((part) => part instanceof HTMLButtonElement);
    if (!button || !isMouse) return;
    event.preventDefault();
    // A field elsewhere keeps the keyboard, so the player can go on typing, unless the button's window takes it
    // (`focusOnPress`). One beside the button loses it, as usual: its window may wait for that to read the text.
    const focused = KeyState.getDeepActiveElement();
    if (!(focused instanceof HTMLElement)) return;
    if (!isTextField(focused) || focused.getRootNode() === button.getRootNode()) focused.blur();
}

/**
 * Keeps the keyboard from buttons that are pressed by mouse. Otherwise, Enter and the space bar would press the last
 * button again, although the player wants to write into the chat. The Tab key still reaches every button.
 */
export function keepFocusFromButtons(): void {
    listen<PointerEvent>(window, 'pointerdown', watchPointer, { capture: true });
    listen<MouseEvent>(window, 'mousedown', onMouseDown, { capture: true });
}
