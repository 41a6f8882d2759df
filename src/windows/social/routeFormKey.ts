import { KeyState } from '../../core/input/KeyState';
import { getEffectiveBinding, ShortCutControls, toKeyString } from '../../preferences/ShortCutControls';
import { consumeKey, isEscape } from '../../ui/kit/keys';
import type { GUIComponent } from '../../ui/window/GUIComponent';
import { isForField } from '../chat/ChatBox/routeChatKey';

interface KeyActions {
    readonly enter?: () => void;
    readonly escape?: () => void;
}

const TOGGLE = 'TOGGLE';

/** Whether the player opens and closes the window by this key. */
function isToggleOf({ name }: GUIComponent, { keyCode }: KeyboardEvent): boolean {
    const pressed = toKeyString({ key: keyCode, alt: KeyState.ALT, ctrl: KeyState.CTRL, shift: KeyState.SHIFT });
    return Object.values(ShortCutControls.ShortCuts).some((entry) => {
        const binding = getEffectiveBinding(entry);
        return binding && entry?.component === name && entry.cmd === TOGGLE && toKeyString(binding) === pressed;
    });
}

/**
 * Handles the keys of a window with text fields; call it from `onKeyDown`. Typed text runs no shortcut, and a key with
 * an action goes no further. The key that has opened the window also closes it from its fields. The actions in
 * `otherwise` are for times when none of the window's fields has the keyboard.
 */
export function routeFormKey(
    form: GUIComponent,
    event: KeyboardEvent,
    inField: KeyActions,
    otherwise: KeyActions = {},
): boolean {
    if (!form.isShown) return true;
    const isInField = form.isEditableFocused();
    const actions = isInField ? inField : otherwise;
    const action = isEscape(event) ? actions.escape : event.keyCode === KeyState.ENTER && actions.enter;
    if (action) {
        action();
        return consumeKey(event);
    }
    if (isInField && !isForField(event) && isToggleOf(form, event)) {
        form.onShortCut?.({ cmd: TOGGLE });
        return consumeKey(event);
    }
    if (isInField) event.stopImmediatePropagation();
    return true;
}
