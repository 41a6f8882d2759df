import { after } from '../../core/after';
import { preventClick } from '../../core/input/preventClick';
import { keepFromMap, swallow } from './keepFromMap';

/** A finger that rests or taps may still move up to this far. */
export const MOVE_PIXELS = 12;

export interface PressRules {
    /** A press is no longer a tap or a hold once the finger has moved further than this. */
    readonly movePixels?: number;
    /** The time after which a press is a hold. Without it, a press of any length is a tap. */
    readonly holdMs?: number;
    /** Listens before the element's children, so that a swipe can take a press away from them. */
    readonly capture?: boolean;
    /** Decides at the start of a press whether to react to it. */
    readonly accepts?: (event: PointerEvent) => boolean;
    readonly onDown?: (event: PointerEvent) => void;
    /** Runs after a tap, and after a click by keyboard or from code. */
    readonly onTap?: (event: MouseEvent) => void;
    /** Runs when the finger has been down for the hold time. */
    readonly onHold?: () => void;
    readonly onHoldRelease?: () => void;
    /** A hold lasts until the finger is lifted, however far it moves. */
    readonly staysHeld?: boolean;
    readonly onSwipeStart?: () => void;
    /** Runs when the finger is lifted after a swipe, with the distance moved. Without it, moving ends the press. */
    readonly onSwipe?: (dx: number, dy: number) => void;
    /** Runs at the end of every press, before `onTap`, `onHoldRelease` and `onSwipe`. */
    readonly onEnd?: () => void;
}

interface PressRecognizer {
    /** Ends a running press without its action. */
    readonly cancel: () => void;
}

interface Press {
    readonly start: PointerEvent;
    readonly stopHoldTimer?: () => void;
    stage: 'down' | 'held' | 'swiping';
}

/**
 * Tells taps, holds and swipes on an element apart, and keeps them from the map. They are read from pointer events,
 * because the browser sends no click for a finger that taps while another one holds the joystick.
 */
export function recognizePress(element: HTMLElement, rules: PressRules): PressRecognizer {
    const { movePixels = MOVE_PIXELS, holdMs, capture = false } = rules;
    let press: Press | undefined;

    const cancel = () => {
        if (!press) return;
        press.stopHoldTimer?.();
        press = undefined;
        rules.onEnd?.();
    };
    const hold = () => {
        if (press?.stage !== 'down') return;
        press.stage = 'held';
        rules.onHold?.();
    };
    const down = (event: PointerEvent) => {
        if (event.pointerId === press?.start.pointerId) cancel(); // the mouse was released elsewhere
        if (press || event.button !== 0 || element.matches(':disabled') || rules.accepts?.(event) === false) return;
        press = { start: event, stage: 'down', stopHoldTimer: holdMs === undefined ? undefined : after(holdMs, hold) };
        if (!capture && event.isTrusted) element.setPointerCapture(event.pointerId);
        rules.onDown?.(event);
    };
    const move = (event: PointerEvent) => {
        if (press?.start.pointerId !== event.pointerId) return;
        if (press.stage === 'swiping') return swallow(event);
        if (press.stage === 'held' && rules.staysHeld) return;
        if (Math.hypot(event.clientX - press.start.clientX, event.clientY - press.start.clientY) <= movePixels) return;
        if (!rules.onSwipe || event.buttons === 0) return cancel();
        press.stage = 'swiping';
        if (event.isTrusted) element.setPointerCapture(event.pointerId);
        rules.onSwipeStart?.();
    };
    const up = (event: PointerEvent) => {
        if (press?.start.pointerId !== event.pointerId) return;
        const { stage, start } = press;
        cancel();
        if (stage === 'down') return rules.onTap?.(event);
        if (stage === 'held') return rules.onHoldRelease?.();
        swallow(event);
        rules.onSwipe?.(event.clientX - start.clientX, event.clientY - start.clientY);
    };
    const lose = ({ type, target, pointerId }: PointerEvent) => {
        if (pointerId === press?.start.pointerId && (type === 'pointercancel' || target === element)) cancel();
    };

    element.addEventListener('pointerdown', down, { capture });
    element.addEventListener('pointermove', move, { capture });
    element.addEventListener('pointerup', up, { capture });
    element.addEventListener('pointercancel', lose, { capture });
    element.addEventListener('lostpointercapture', lose, { capture });
    element.addEventListener('click', (event) => event.detail === 0 && rules.onTap?.(event));
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    // Cancels the click that the browser sends after a tap. It could hit something that the tap has opened under the
    // finger.
    element.addEventListener('touchend', (event) => rules.onTap && preventClick(event));
    keepFromMap(element);
    return { cancel };
}

/** Runs an action when an element over the map is tapped. */
export function onTap<E extends HTMLElement>(element: E, action: () => void): E {
    recognizePress(element, { onTap: () => action() });
    return element;
}
