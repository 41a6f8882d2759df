import { KeyState } from '../../core/input/KeyState';
import { consumeKey, isEscape } from '../../ui/kit/keys';
import type { GUIComponent } from '../../ui/window/GUIComponent';

interface KeyActions {
    readonly enter?: () => void;
    readonly escape?: () => void;
}

/**
 * Handles the keys of a window with text fields; call it from `onKeyDown`. Typed text runs no shortcut, and a key with
 * an action goes no further. The actions in `otherwise` are for times when none of the window's fields has the
 * keyboard.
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
    if (isInField) event.stopImmediatePropagation();
    return true;
}
