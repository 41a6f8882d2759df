import { after } from '../../core/after';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { deepElementFromPoint } from '../drag/deepElementFromPoint';
import { getScale } from './withinReach';

/** A keyboard on the screen takes about this long to come up. */
const KEYBOARD_MS = 350;
/** Windows first take their place in the screen's new size. */
const REFIT_MS = 50;
const MARGIN_PX = 8;
const LEAST_TEXT_PX = 11;
const HEIGHT_PX = { line: 44, letter: 120 };
/** No bar of a browser takes this much of the screen. */
const LEAST_KEYBOARD_PX = 100;
const TYPED_INTO =
    'input:is([type="text"], [type="search"], [type="number"], [type="password"], :not([type])), textarea';

type Field = HTMLInputElement | HTMLTextAreaElement;

let lifted: { readonly field: Field; readonly style: string } | undefined;

const findField = (event: Event): Field | undefined => {
    const [field] = event.composedPath();
    return field instanceof Element && field.matches(TYPED_INTO) ? (field as Field) : undefined;
};

const getVisibleArea = () => {
    const { offsetLeft = 0, offsetTop = 0, width = innerWidth, height = innerHeight } = window.visualViewport ?? {};
    return { left: offsetLeft, top: offsetTop, right: offsetLeft + width, bottom: offsetTop + height };
};

/** The greatest height that the screen has had at each width, which is that without a keyboard. */
const fullHeights = new Map<number, number>();

function isKeyboardUp(): boolean {
    const { top, bottom } = getVisibleArea();
    const fullHeight = Math.max(fullHeights.get(innerWidth) ?? 0, innerHeight);
    fullHeights.set(innerWidth, fullHeight);
    return fullHeight - (bottom - top) > LEAST_KEYBOARD_PX;
}

/** In sight as a whole, under nothing else, and with letters that can be read. */
function isReadable(field: Field): boolean {
    const { left, top, right, bottom } = field.getBoundingClientRect();
    const area = getVisibleArea();
    if (left < area.left || top < area.top || right > area.right + 1 || bottom > area.bottom + 1) return false;
    const textSize = Number.parseFloat(getComputedStyle(field).fontSize) * getScale(field);
    const ends = [left + 2, right - 2].map((x) => deepElementFromPoint(x, (top + bottom) / 2));
    return textSize >= LEAST_TEXT_PX && ends.every((element) => element === field);
}

/** Puts the field above the whole page, whatever it lies in and under. */
function lift(field: Field): void {
    if (lifted || !field.isConnected || isReadable(field)) return;
    lifted = { field, style: field.style.cssText };
    const { left, top, right, bottom } = getVisibleArea();
    const height = field instanceof HTMLTextAreaElement ? HEIGHT_PX.letter : HEIGHT_PX.line;
    field.popover = 'manual';
    field.showPopover();
    field.style.cssText += `; position: fixed; inset: ${top + MARGIN_PX}px auto auto ${left + MARGIN_PX}px; margin: 0;
        box-sizing: border-box; width: ${right - left - 2 * MARGIN_PX}px; max-width: none; padding: 4px 10px;
        height: ${Math.min(height, bottom - top - 2 * MARGIN_PX)}px; border: 2px solid #c9a24d; border-radius: 8px;
        background: white !important; color: black !important; font: 16px sans-serif; text-align: left; visibility: visible; opacity: 1`;
    // It was out of the page for a moment.
    field.focus({ preventScroll: true });
}

function putBack(): void {
    if (!lifted) return;
    const { field, style } = lifted;
    lifted = undefined;
    field.popover = null;
    field.style.cssText = style;
}

/**
 * While the keyboard of a phone is up there is little left of the screen. A field that is typed into then, and that is
 * covered, cut off or tiny, stands at the top until the player leaves it.
 */
export function showTypedField(): void {
    let typedInto: Field | undefined;
    const check = () => {
        putBack();
        if (isKeyboardUp() && typedInto && Session.isTouchDevice) lift(typedInto);
    };
    const onFocusIn = (event: Event) => {
        const field = findField(event);
        if (!field || field === typedInto) return;
        typedInto = field;
        after(KEYBOARD_MS, check);
    };
    const onFocusOut = (event: Event) => {
        if (findField(event) !== typedInto) return;
        typedInto = undefined;
        putBack();
    };
    listen(window, 'focusin', onFocusIn, { capture: true });
    listen(window, 'focusout', onFocusOut, { capture: true });
    let stopTimer: (() => void) | undefined;
    const checkSoon = () => {
        stopTimer?.();
        stopTimer = after(REFIT_MS, check);
    };
    if (window.visualViewport) listen(window.visualViewport, 'resize', checkSoon);
    isKeyboardUp();
}
