import { MouseState } from '../../core/input/MouseState';
import { listen } from '../../core/listen';
import { MOVE_PIXELS } from './recognizePress';

/** A finger that may still be tapping. */
interface Tap {
    readonly event: TouchEvent;
    readonly target: EventTarget;
    readonly start: Touch;
    /** Whether another finger was down at any time of the tap. */
    isBesideOthers: boolean;
}

const PRESSABLE = 'a, button, input, textarea, select, [contenteditable], [tabindex]';

/** A second tap on the same element within this time is a double tap. */
const DOUBLE_TAP_MS = 300;
let last: { readonly target?: Element; readonly time: number } = { time: 0 };

/** Sends what the browser sends for the tap of a single finger. */
function click(target: Element, { identifier, clientX, clientY }: Touch): void {
    const { intersect } = MouseState;
    const time = performance.now();
    const isSecond = last.target === target && time - last.time < DOUBLE_TAP_MS;
    last = isSecond ? { time } : { target, time };
    const at = {
        bubbles: true,
        cancelable: true,
        composed: true,
        view: window,
        detail: isSecond ? 2 : 1,
        clientX,
        clientY,
    };
    if (target.dispatchEvent(new MouseEvent('mousedown', { ...at, buttons: 1 }))) {
        target.closest<HTMLElement>(PRESSABLE)?.focus({ preventScroll: true });
    }
    target.dispatchEvent(new MouseEvent('mouseup', at));
    // A window that is pressed takes the pointer from the map, but here another finger may still be holding the map.
    MouseState.intersect = intersect;
    target.dispatchEvent(new PointerEvent('click', { ...at, pointerId: identifier, pointerType: 'touch' }));
    if (isSecond) target.dispatchEvent(new MouseEvent('dblclick', at));
}

/**
 * The browser sends no click for a finger that taps while another one is down, and a player's thumb is nearly always on the
 * joystick. So this sends it, unless the tapped element has handled the touch itself.
 */
export function clickBesideOthers(): void {
    const taps = new Map<number, Tap>();
    const options = { capture: true, passive: true };
    const onStart = (event: TouchEvent) => {
        if (event.touches.length === 1) taps.clear();
        const [target] = event.composedPath();
        for (const start of event.changedTouches) {
            taps.set(start.identifier, { event, target, start, isBesideOthers: false });
        }
        if (event.touches.length > 1) for (const tap of taps.values()) tap.isBesideOthers = true;
    };
    const onMove = ({ changedTouches }: TouchEvent) => {
        for (const { identifier, clientX, clientY } of changedTouches) {
            const start = taps.get(identifier)?.start;
            if (start && Math.hypot(clientX - start.clientX, clientY - start.clientY) > MOVE_PIXELS)
                taps.delete(identifier);
        }
    };
    const onEnd = (event: TouchEvent) => {
        for (const touch of event.changedTouches) {
            const tap = taps.get(touch.identifier);
            taps.delete(touch.identifier);
            if (!tap?.isBesideOthers || !(tap.target instanceof Element)) continue;
            const { target } = tap;
            // Elements that handle touches themselves cancel them, in listeners that run after this one.
            setTimeout(() => {
                if (!tap.event.defaultPrevented && !event.defaultPrevented && target.isConnected) click(target, touch);
            });
        }
    };
    listen(window, 'touchstart', onStart, options);
    listen(window, 'touchmove', onMove, options);
    listen(window, 'touchend', onEnd, options);
    listen(
        window,
        'touchcancel',
        ({ changedTouches }: TouchEvent) => {
            for (const { identifier } of changedTouches) taps.delete(identifier);
        },
        options,
    );
}
