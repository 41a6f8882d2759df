import { after } from '../../core/after';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { deepElementFromPoint } from '../drag/deepElementFromPoint';
import { getScale } from './withinReach';

/** How long an on-screen keyboard takes to appear. */
const KEYBOARD_MS = 350;
/** How long to wait until windows have adapted to the new size of the screen. */
const REFIT_MS = 50;
const MARGIN_PX = 8;
const LEAST_TEXT_PX = 11;
/** The smallest width for a field beside its window. With less room, it goes above the window. */
const LEAST_WIDTH_PX = 200;
const HEIGHT_PX = { line: 44, letter: 120 };
/** The smallest height of an on-screen keyboard. A browser's own bars are never this high. */
const LEAST_KEYBOARD_PX = 100;
const TYPED_INTO =
    'input:is([type="text"], [type="search"], [type="number"], [type="password"], :not([type])), textarea';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Area {
    readonly left: number;
    readonly top: number;
    readonly right: number;
    readonly bottom: number;
}

/** A window that was moved to make room for its field. */
interface MovedWindow {
    readonly host: HTMLElement;
    readonly transform: string;
}

let lifted: { readonly field: Field; readonly style: string; readonly moved?: MovedWindow } | undefined;

const findField = (event: Event): Field | undefined => {
    const [field] = event.composedPath();
    return field instanceof Element && field.matches(TYPED_INTO) ? (field as Field) : undefined;
};

const getVisibleArea = (): Area => {
    const { offsetLeft = 0, offsetTop = 0, width = innerWidth, height = innerHeight } = window.visualViewport ?? {};
    return { left: offsetLeft, top: offsetTop, right: offsetLeft + width, bottom: offsetTop + height };
};

/** The greatest height of the screen at each width. This is the height without a keyboard. */
const fullHeights = new Map<number, number>();

function noteFullHeight(): number {
    const fullHeight = Math.max(fullHeights.get(innerWidth) ?? 0, innerHeight);
    fullHeights.set(innerWidth, fullHeight);
    return fullHeight;
}

function isKeyboardUp(): boolean {
    const { top, bottom } = getVisibleArea();
    return noteFullHeight() - (bottom - top) > LEAST_KEYBOARD_PX;
}

/** Whether the field is fully visible, not covered, and has readable letters. */
function isReadable(field: Field): boolean {
    const { left, top, right, bottom } = field.getBoundingClientRect();
    const area = getVisibleArea();
    if (left < area.left || top < area.top || right > area.right + 1 || bottom > area.bottom + 1) return false;
    const textSize = Number.parseFloat(getComputedStyle(field).fontSize) * getScale(field);
    const ends = [left + 2, right - 2].map((x) => deepElementFromPoint(x, (top + bottom) / 2));
    return textSize >= LEAST_TEXT_PX && ends.every((element) => element === field);
}

/** The element directly on the page that contains the field. */
function findHost(field: Field): HTMLElement | undefined {
    let host: Element | null = field;
    for (let root = field.getRootNode(); root instanceof ShadowRoot; root = host.getRootNode()) host = root.host;
    return host instanceof HTMLElement && host !== field ? host : undefined;
}

/**
 * Moves a window on the screen and limits its height. The position and scale that the window has been given stay
 * stored.
 */
function moveWindow(host: HTMLElement, left: number, top: number, maxHeight: number): MovedWindow {
    const { style } = host;
    const { transform } = style;
    const scale = getScale(host);
    const shrink = `scale(${Math.min(maxHeight / host.getBoundingClientRect().height, 1)})`;
    style.transform = shrink;
    const box = host.getBoundingClientRect();
    style.transform = `translate(${(left - box.left) / scale}px, ${(top - box.top) / scale}px) ${shrink}`;
    return { host, transform };
}

/**
 * Finds a place for the field where it doesn't cover the buttons of its window: beside the window, or else above it. A
 * window that fills the screen isn't moved.
 */
function makeRoom(field: Field, height: number): { readonly place: Area; readonly moved?: MovedWindow } {
    const area = getVisibleArea();
    const strip = { ...area, bottom: area.top + height + 2 * MARGIN_PX };
    const host = findHost(field);
    const box = host?.getBoundingClientRect();
    const areaWidth = area.right - area.left;
    if (!host || !box || box.width === 0 || box.width >= areaWidth) return { place: strip };
    const top = Math.max(Math.min(box.top, area.bottom - box.height), area.top);
    if (areaWidth - box.width < LEAST_WIDTH_PX) {
        const room = area.bottom - strip.bottom;
        const left = Math.max(Math.min(box.left, area.right - box.width), area.left);
        return { place: strip, moved: moveWindow(host, left, Math.max(top, strip.bottom), room) };
    }
    const isAtLeft = box.left + box.right <= area.left + area.right;
    const moved = moveWindow(host, isAtLeft ? area.left : area.right - box.width, top, area.bottom - area.top);
    const sides = isAtLeft ? { left: area.left + box.width } : { right: area.right - box.width };
    return { place: { ...strip, ...sides }, moved };
}

/** Shows the field above everything else on the page. */
function lift(field: Field): void {
    if (lifted || !field.isConnected || isReadable(field)) return;
    if (!field.showPopover) {
        field.scrollIntoView({ block: 'center' }); // Web views before 114 can't lift it.
        return;
    }
    const { style } = field;
    const { cssText } = style;
    const { top, bottom } = getVisibleArea();
    const wanted = field instanceof HTMLTextAreaElement ? HEIGHT_PX.letter : HEIGHT_PX.line;
    const height = Math.min(wanted, bottom - top - 2 * MARGIN_PX);
    field.popover = 'manual';
    field.showPopover();
    const { place, moved } = makeRoom(field, height);
    lifted = { field, style: cssText, moved };
    style.cssText += `; position: fixed; inset: ${place.top + MARGIN_PX}px auto auto ${place.left + MARGIN_PX}px; margin: 0;
        box-sizing: border-box; width: ${place.right - place.left - 2 * MARGIN_PX}px; max-width: none; padding: 4px 10px;
        height: ${height}px; border: 2px solid #c9a24d; border-radius: 8px;
        background: white !important; color: black !important; font: 16px sans-serif; text-align: left; visibility: visible; opacity: 1`;
    // Turning the field into a popover hides it for a moment, which can take the focus from it.
    field.focus({ preventScroll: true });
}

function putBack(): void {
    if (!lifted) return;
    const { field, style, moved } = lifted;
    lifted = undefined;
    field.popover = null;
    field.style.cssText = style;
    if (moved) moved.host.style.transform = moved.transform;
}

/**
 * Tells of every move of the focus, on the page and inside windows. Nothing outside a window hears of a move within it,
 * so each window is listened to by itself, from the first time that the focus comes to it.
 */
function watchFocus(onFocusIn: (event: Event) => void, onFocusOut: (event: Event) => void): void {
    const heard = new WeakSet<EventTarget>();
    const hear = (target: EventTarget) => {
        if (heard.has(target)) return;
        heard.add(target);
        listen(target, 'focusin', (event) => hearWindows(event), { capture: true });
        listen(target, 'focusin', onFocusIn, { capture: true });
        listen(target, 'focusout', onFocusOut, { capture: true });
    };
    const hearWindows = (event: Event) => {
        for (const target of event.composedPath()) {
            if (target instanceof ShadowRoot) hear(target);
            else if (target instanceof Element && target.shadowRoot) hear(target.shadowRoot);
        }
    };
    hear(window);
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
        // The keyboard comes up after this event, so the height is still that of the whole screen.
        noteFullHeight();
        typedInto = field;
        after(KEYBOARD_MS, check);
    };
    const onFocusOut = (event: Event) => {
        if (findField(event) !== typedInto) return;
        typedInto = undefined;
        putBack();
    };
    watchFocus(onFocusIn, onFocusOut);
    let stopTimer: (() => void) | undefined;
    const checkSoon = () => {
        noteFullHeight();
        stopTimer?.();
        stopTimer = after(REFIT_MS, check);
    };
    if (window.visualViewport) listen(window.visualViewport, 'resize', checkSoon);
}
