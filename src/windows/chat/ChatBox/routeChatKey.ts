import { KeyState } from '../../../core/input/KeyState';
import { consumeKey, isTyping } from '../../../ui/kit/keys';
import type { ChatBox } from './ChatBox';
import type { ChatInput } from './ChatInput';

// When none of its fields has the keyboard, the chat box gets only the keys that no window above it has used.

type Box = typeof ChatBox;

const { BACK, DOWN, END, ENTER, ESCAPE, HOME, LEFT, RIGHT, SUPR, UP } = KeyState;
const CLIPBOARD_KEYS: readonly number[] = [KeyState.C, KeyState.V, KeyState.X, KeyState.A, KeyState.Z, KeyState.Y];
const CARET_KEYS: readonly number[] = [LEFT, RIGHT, UP, DOWN, BACK, SUPR, HOME, END];
const PASSED = true;

export const isFunctionKey = (keyCode: number): boolean => keyCode >= KeyState.F1 && keyCode <= KeyState.F24;

function keepForField(event: KeyboardEvent): boolean {
    event.stopImmediatePropagation();
    return true;
}

/** Whether a key that is pressed with Alt types another character, as on some keyboards. */
function isComposed({ key, code, ctrlKey, metaKey }: KeyboardEvent): boolean {
    if (ctrlKey || metaKey) return false;
    const label = /^(?:Key|Digit)(.)$/.exec(code)?.[1];
    return key === 'Dead' || (key.length === 1 && label !== undefined && key.toUpperCase() !== label);
}

/** Whether a text field needs the key, because it writes something, moves the caret or uses the clipboard. */
export function isForField(event: KeyboardEvent): boolean {
    const { keyCode } = event;
    if (isFunctionKey(keyCode)) return false;
    if (event.getModifierState('AltGraph')) return true;
    if (event.ctrlKey || KeyState.CTRL) return CLIPBOARD_KEYS.includes(keyCode);
    return !(event.altKey || KeyState.ALT) || isComposed(event) || CARET_KEYS.includes(keyCode);
}

function recall(event: KeyboardEvent, box: Box, input: ChatInput, focused: Element | null): boolean {
    const { message, nameField, lineHistory } = input;
    const step = event.keyCode === UP ? 'previous' : 'next';
    if (focused === message.element) {
        if (message.caretCanMove(event.keyCode === UP ? 'up' : 'down')) return keepForField(event);
        message.text = lineHistory[step]();
        message.moveCaretToEnd();
    } else if (focused === nameField) {
        nameField.value = box.nameHistory[step]();
        nameField.select();
    } else {
        return PASSED;
    }
    return consumeKey(event);
}

function enter(event: KeyboardEvent, box: Box, input: ChatInput, focused: Element | null): boolean {
    const isOtherButton = focused instanceof HTMLButtonElement && focused.getRootNode() !== box.getRoot();
    if (isOtherButton) return PASSED;
    if (focused === input.message.element) box.submit();
    else box.beginLine();
    return consumeKey(event);
}

/**
 * Runs the shortcut of a key that types no text. Without a shortcut, the next windows get the key. In both cases, the
 * browser's own action is cancelled.
 */
function runShortcut(event: KeyboardEvent, box: Box): boolean {
    return box.processBattleMode(event.keyCode) && consumeKey(event);
}

function typeKey(event: KeyboardEvent, box: Box, input: ChatInput, field: HTMLElement): boolean {
    const { keyCode } = event;
    if (keyCode === KeyState.F11 || keyCode === KeyState.F12) return false;
    if (isFunctionKey(keyCode)) {
        box.processBattleMode(keyCode);
        return consumeKey(event);
    }
    if (!isForField(event)) return runShortcut(event, box);
    if (keyCode === ESCAPE) {
        input.leave(field);
        return consumeKey(event);
    }
    // Even a full field gets every key, and refuses text itself: a phone's keyboard does not say which key is its
    // Enter.
    return keepForField(event);
}

/** Handles a key in the chat. False cancels what the browser would do with the key. */
export function routeChatKey(event: KeyboardEvent, box: Box, input: ChatInput): boolean {
    const { keyCode } = event;
    const focused = KeyState.getDeepActiveElement();
    const field = [input.message.element, input.nameField].find((own) => own === focused);
    if (!field && isTyping()) return PASSED;
    if (keyCode === UP || keyCode === DOWN) return recall(event, box, input, focused);
    if (keyCode === ENTER) return enter(event, box, input, focused);
    if (keyCode === KeyState.F10) {
        box.updateHeight(true);
        return consumeKey(event);
    }
    if (field) return typeKey(event, box, input, field);
    return box.processBattleMode(keyCode) ? consumeKey(event) : PASSED;
}
