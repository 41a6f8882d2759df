import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { type Span, spans } from '../../../core/state/spans';
import { applyDataAttributes } from '../../elements/applyDataAttributes';
import { isEscape } from '../../kit/keys';
import { onSinglePress } from '../../kit/onSinglePress';
import type { GUIComponent } from '../../window/GUIComponent';
import { keepAbove } from '../../window/layers';
import { UIManager } from '../../window/UIManager';
import { WinPopup } from './WinPopup';

/** A button: the name of its pictures, and a function that runs after the box has closed. */
export type BoxButton = readonly [picture: string, action?: () => void];

export interface BoxOptions {
    readonly text: string;
    /** Enter presses the first button, unless `sparesEnter` is set, and Escape the last. */
    readonly buttons: readonly BoxButton[];
    /**
     * The stretch of play (one of `spans`) or the window with which the box closes, without an answer. By default, it
     * closes when the player leaves the map, or before play when the player logs out. "screen" is for a box that closes
     * together with the windows around it, as at a warp within a map. With a window, the box also stays above that
     * window, which must be open. Without one, a press on any window leaves the box in sight.
     */
    readonly span?: Span | 'screen' | GUIComponent;
    /** Whether the game gets no key presses while the box is open. */
    readonly keepsKeys?: boolean;
    /**
     * Whether the box leaves Enter to the field that the player types into. For questions, which may open while the
     * player types.
     */
    readonly sparesTyping?: boolean;
    /** Whether the box ignores Enter, because the player may be using that key for something else. */
    readonly sparesEnter?: boolean;
    /** Whether the box stays above everything else, and cannot be dragged. */
    readonly isUncovered?: boolean;
}

let openedCount = 0;

const isWindow = (span: BoxOptions['span']): span is GUIComponent => typeof span === 'object' && 'onHidden' in span;

/** Closes a box when its stretch of play ends or its window closes. Returns a function that cancels this. */
function closeWith(span: NonNullable<BoxOptions['span']>, close: () => void): () => void {
    if (span === 'screen') return () => {};
    return isWindow(span) ? span.onHidden(close) : span.own(close);
}

function createButton(picture: string, press: () => void): HTMLButtonElement {
    const button = document.createElement('button');
    button.className = 'btn';
    button.textContent = picture;
    button.dataset.background = `btn_${picture}.bmp`;
    button.dataset.hover = `btn_${picture}_a.bmp`;
    button.dataset.down = `btn_${picture}_b.bmp`;
    applyDataAttributes(button);
    // The box may open under a finger that taps twice, so a double tap must count only once.
    onSinglePress(button, press);
    return button;
}

/**
 * Opens a box with a text and buttons. Unlike other windows, several boxes with the same name can be open. If anything
 * but its buttons closes the box, no action runs.
 */
export function openBox(name: string, options: BoxOptions): GUIComponent {
    const { text, buttons, span = Session.Playing ? spans.map : spans.account } = options;
    const box = WinPopup.clone(name);
    const pressButton = ([, action]: BoxButton) => {
        if (!box.isShown) return;
        box.hide();
        action?.();
    };
    box.sparesTyping = options.sparesTyping ?? false;
    box.sparesEnter = options.sparesEnter ?? false;
    box.isUncovered = options.isUncovered ?? false;
    const subject = isWindow(span) ? span : undefined;
    box.endsWithScreen = subject !== undefined || span === 'screen';
    box.staysAtWarp = subject?.staysAtWarp ?? false;
    box.placeRule = WinPopup.placeRule;
    box.captureKeyEvents = true;
    box.onKeyDown = (event) => {
        const { keyCode } = event;
        const entered = keyCode === KeyState.ENTER && !box.sparesEnter && buttons[0];
        const button = entered || (isEscape(event) && buttons.at(-1));
        if (button || options.keepsKeys) event.stopImmediatePropagation();
        if (!button) return true;
        pressButton(button);
        return false;
    };
    box.init = () => {
        box.query('.text').textContent = text;
        box.query('.btns').append(...buttons.map((button) => createButton(button[0], () => pressButton(button))));
        if (!box.isUncovered) box.draggable();
    };
    box.onAppend = () => {
        if (box._host) keepAbove(box._host, subject?._host);
    };
    const key = `${name}:${++openedCount}`;
    UIManager.addComponent(box, key);
    const stay = closeWith(span, () => box.hide());
    box.onHidden(() => {
        stay();
        UIManager.components.delete(key);
    });
    box.show();
    return box;
}
