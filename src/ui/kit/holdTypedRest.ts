import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { isLaidOut } from '../window/elementStyle';
import { consumeKey, isTextField, isTyping } from './keys';

/** Whoever types on within this time has not yet seen that the field is gone. */
const UNSEEN_MS = 1000;

/** The field that the player types into, and when the last key of the text was pressed. */
let typing: { readonly field: HTMLElement; at: number } | undefined;

/** Keys that only change the next one, as for a capital letter. */
const MODIFIERS: ReadonlySet<string> = new Set(['Shift', 'CapsLock', 'Control', 'Alt', 'AltGraph']);
/** Keys that belong to a text without a character of their own. The last two come from input methods. */
const TEXT_KEYS: ReadonlySet<string> = new Set(['Backspace', 'Dead', 'Process', 'Unidentified']);

const isCharacter = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean =>
    TEXT_KEYS.has(key) || (key.length === 1 && !altKey && !ctrlKey && !metaKey);

/** Whether the window with a field has closed. In one that is open, only the player's own keys hide a field. */
function isWindowClosed(field: HTMLElement): boolean {
    const root = field.getRootNode();
    return !isLaidOut(root instanceof ShadowRoot ? root.host : field);
}

function onKeyDown(event: KeyboardEvent): void {
    const { key, timeStamp } = event;
    if (MODIFIERS.has(key)) return;
    const isOfText = isCharacter(event);
    const isGone = typing && !isTyping() && isWindowClosed(typing.field) && timeStamp - typing.at < UNSEEN_MS;
    if (isGone && (isOfText || key === 'Enter')) consumeKey(event);
    const field = isGone ? typing?.field : KeyState.getDeepActiveElement();
    typing = isOfText && field && isTextField(field) ? { field, at: timeStamp } : undefined;
}

/**
 * Starts to keep the rest of a text from the game's shortcuts when the window with its field closes by itself, as a trade
 * does that the partner cancels: each digit would use up an item. Must be called before any window gets keys.
 */
export function holdTypedRest(): void {
    listen<KeyboardEvent>(window, 'keydown', onKeyDown, { capture: true });
    const forget = () => {
        typing = undefined;
    };
    listen(window, 'pointerdown', forget, { capture: true, passive: true });
}
