import { KeyState } from '../../core/input/KeyState';
import { MouseState } from '../../core/input/MouseState';
import { isClickPrevented } from '../../core/input/preventClick';
import { listen } from '../../core/listen';
import { deepElementFromPoint } from '../../ui/drag/deepElementFromPoint';
import { DOUBLE_TAP } from '../../ui/kit/onSinglePress';
import { MapPointer } from '../map/MapPointer';
import { MOVE_PIXELS } from './recognizePress';

/**
 * A finger that rests for this long opens a menu instead of tapping. It does so when it is lifted, because it may also be
 * about to drag an item.
 */
const REST_MS = 500;

const FOCUSABLE = 'a, button, input, textarea, select, [contenteditable], [tabindex]';

/** A finger that may still be tapping. */
interface Tap {
    readonly start: Touch;
    readonly startTime: number;
    /** The events of its coming down. An element that handles the finger itself cancels one of them. */
    readonly downs: readonly Event[];
    /** Whether another finger was down at any time of the tap. */
    isBesideOthers: boolean;
}

let lastTap: { readonly x: number; readonly y: number; readonly time: number } | undefined;

/** Notes a tap, and returns whether it is the second one of a double tap. */
function completesDoubleTap({ clientX: x, clientY: y }: Touch, startTime: number, endTime: number): boolean {
    const isSecond =
        lastTap !== undefined &&
        startTime - lastTap.time < DOUBLE_TAP.ms &&
        Math.hypot(x - lastTap.x, y - lastTap.y) < DOUBLE_TAP.px;
    lastTap = isSecond ? undefined : { x, y, time: endTime };
    return isSecond;
}

function findFocusable(element: Element): HTMLElement | null {
    const root = element.getRootNode();
    const found = element.closest<HTMLElement>(FOCUSABLE);
    return found ?? (root instanceof ShadowRoot ? findFocusable(root.host) : null);
}

/** Does what the browser does at a press that nothing has cancelled. */
function acceptPress(target: Element): void {
    const focused = KeyState.getDeepActiveElement();
    const focusable = findFocusable(target);
    if (focusable) focusable.focus({ preventScroll: true });
    else if (focused instanceof HTMLElement) focused.blur();
    if (!(target instanceof HTMLSelectElement)) return;
    try {
        target.showPicker();
    } catch {
        // Older browsers can't open the list from code. The select has the focus, and a single finger still opens it.
    }
}

/** What all mouse events of a finger have in common. */
const describe = ({ clientX, clientY }: Touch, detail = 0): MouseEventInit => ({
    bubbles: true,
    cancelable: true,
    composed: true,
    view: window,
    detail,
    clientX,
    clientY,
});

/** Sends what the browser sends for the tap of a single finger. */
function click(target: Element, touch: Touch, isSecondTap: boolean): void {
    const at = describe(touch, isSecondTap ? 2 : 1);
    // The map listens on the page, which also gets presses on windows. Another finger may be holding the map meanwhile.
    const { intersect } = MouseState;
    MapPointer.setOnMap(false);
    const keepRelease = listen(document, 'mouseup', (event) => event.stopPropagation());
    if (target.dispatchEvent(new MouseEvent('mousedown', { ...at, buttons: 1 }))) acceptPress(target);
    // The pressed element may be gone by now. Other listeners on the page still need the release.
    (target.isConnected ? target : document.body).dispatchEvent(new MouseEvent('mouseup', at));
    keepRelease();
    MapPointer.setOnMap(intersect);
    if (!target.isConnected) return;
    const pointer = { pointerId: touch.identifier, pointerType: 'touch' };
    target.dispatchEvent(new PointerEvent('click', { ...at, ...pointer }));
    if (isSecondTap) target.dispatchEvent(new MouseEvent('dblclick', at));
}

/**
 * The browser sends neither a click nor a context menu for a finger that comes down beside another one, and a player's
 * thumb is nearly always on the joystick. So this sends them, unless the touched element has handled the finger itself.
 */
export function clickBesideOthers(): void {
    const taps = new Map<number, Tap>();
    const presses = new WeakMap<EventTarget, PointerEvent>();
    const options = { capture: true, passive: true };
    const onStart = (event: TouchEvent) => {
        // The first finger on the screen. An earlier one was lifted while the page got no events.
        if (event.touches.length === 1) taps.clear();
        const [target] = event.composedPath();
        const press = presses.get(target);
        const downs = press ? [press, event] : [event];
        const { timeStamp: startTime } = event;
        for (const start of event.changedTouches)
            taps.set(start.identifier, { start, startTime, downs, isBesideOthers: false });
        if (event.touches.length > 1) for (const tap of taps.values()) tap.isBesideOthers = true;
    };
    const onMove = ({ changedTouches }: TouchEvent) => {
        for (const { identifier, clientX, clientY } of changedTouches) {
            const start = taps.get(identifier)?.start;
            if (start && Math.hypot(clientX - start.clientX, clientY - start.clientY) > MOVE_PIXELS)
                taps.delete(identifier);
        }
    };
    const finish = ({ startTime, downs }: Tap, touch: Touch, end: TouchEvent) => {
        const target = deepElementFromPoint(touch.clientX, touch.clientY);
        if (!target || target.closest(':disabled') || [...downs, end].some(isClickPrevented)) return;
        if (end.timeStamp - startTime >= REST_MS) {
            target.dispatchEvent(new PointerEvent('contextmenu', describe(touch)));
        } else {
            click(target, touch, completesDoubleTap(touch, startTime, end.timeStamp));
        }
    };
    const onEnd = (event: TouchEvent) => {
        for (const touch of event.changedTouches) {
            const tap = taps.get(touch.identifier);
            taps.delete(touch.identifier);
            // Elements that handle touches themselves cancel them, in listeners that run after this one.
            if (tap?.isBesideOthers) setTimeout(() => finish(tap, touch, event));
        }
    };
    const onCancel = ({ changedTouches }: TouchEvent) => {
        for (const { identifier } of changedTouches) taps.delete(identifier);
    };
    listen<PointerEvent>(window, 'pointerdown', (event) => presses.set(event.composedPath()[0], event), options);
    listen(window, 'touchstart', onStart, options);
    listen(window, 'touchmove', onMove, options);
    listen(window, 'touchend', onEnd, options);
    listen(window, 'touchcancel', onCancel, options);
}
