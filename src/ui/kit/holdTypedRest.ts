import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { isLaidOut, isPointerIn } from '../window/elementStyle';
import { listHeldBack } from '../window/holdBack';
import { wasCoveredAt } from '../window/layers';
import { consumeKey, isTextField, isTyping } from './keys';

/** Whoever types on within this time has not yet seen that the field gets nothing. */
const UNSEEN_MS = 1000;
/** Whoever presses keys for longer is using shortcuts, such as two kinds of potion in turn. */
const LONGEST_REST_MS = 2000;

interface Typing {
    readonly field: HTMLElement;
    /** The last key of the text. */
    readonly key?: string;
    /** When it was pressed first, or else the field. */
    readonly at: number;
    /** When the first key was kept from the shortcuts, or the last space. */
    readonly heldAt?: number;
    /** Whether the field was pressed so soon after its window had opened by itself that it did not get the press. */
    readonly isMissed: boolean;
}

/** The field that the player types into, or believes to. */
let typing: Typing | undefined;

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

/** Notes a press on a field, also on one that takes none yet. Any other press ends what was being typed. */
function onPress(event: PointerEvent): void {
    const [target] = event.composedPath();
    const missed = listHeldBack()
        .flatMap((element) => [...(element.shadowRoot ?? element).querySelectorAll('*')])
        .filter(isTextField)
        .filter((candidate) => isPointerIn(candidate.getBoundingClientRect(), event))
        .find((candidate) => !wasCoveredAt(candidate, event.clientX, event.clientY));
    const field = missed ?? target;
    const isField = field instanceof Element && isTextField(field);
    typing = isField ? { field, at: event.timeStamp, isMissed: Boolean(missed) } : undefined;
}

/** Whether the player types on without having seen that the field gets nothing. */
const isUnseen = ({ field, at, heldAt = at, isMissed }: Typing, now: number): boolean =>
    now - at < UNSEEN_MS && now - heldAt < LONGEST_REST_MS && !isTyping() && (isMissed || isWindowClosed(field));

function onKeyDown(event: KeyboardEvent): void {
    const { key, timeStamp } = event;
    if (MODIFIERS.has(key)) return;
    const isOfText = isCharacter(event);
    // Enter doesn't end the wait: the chat that it should open stays closed, but the player's next words may follow.
    if (typing && isUnseen(typing, timeStamp) && (isOfText || key === 'Enter')) {
        consumeKey(event);
        // A space shows that the player is writing after all, perhaps a long text.
        const heldAt = key === ' ' ? timeStamp : (typing.heldAt ?? timeStamp);
        // Whoever presses one key again and again is fighting, not writing.
        typing = { ...typing, heldAt, key, at: key === typing.key ? typing.at : timeStamp };
        return;
    }
    const field = KeyState.getDeepActiveElement();
    typing = isOfText && isTextField(field) ? { field, key, at: timeStamp, isMissed: false } : undefined;
}

/**
 * Starts to keep a text from the game's shortcuts when the window with its field closes by itself, as a trade does that
 * the partner cancels, or has opened too shortly before: each digit would use up an item. Must be called before any
 * window gets keys.
 */
export function holdTypedRest(): void {
    listen<KeyboardEvent>(window, 'keydown', onKeyDown, { capture: true });
    listen(window, 'pointerdown', onPress, { capture: true, passive: true });
}
