import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { Renderer } from '../../renderer/frame/Renderer';
import { isEscape } from '../kit/keys';
import { awaitFirstPress, DOUBLE_TAP } from '../kit/onSinglePress';
import { isPointerIn } from './elementStyle';
import { overlap } from './findPlaceBeside';
import { compareHeights } from './layers';

/** How long something must be in sight, without a press on it, before it takes presses. */
const QUIET_MS = 500;
/** By then, a player who taps on the map beside it has seen it too, and a press on it is meant. */
const SEEN_MS = 2000;
/** What a frame counts at most. While the page is stuck, the player sees nothing new, and presses arrive late. */
const LONGEST_FRAME_MS = 100;
/** The gamepad sends mouse events only. */
const PRESSES = ['pointerdown', 'pointerup', 'mousedown', 'mouseup'];

/** For each element that takes no presses yet, a function that lets it take them. */
const held = new Map<HTMLElement, () => void>();

/** The last event of each finger or mouse button that is down. */
const pressing = new Map<number, PointerEvent>();

/** Starts to follow what is pressed. Called once when the page starts. */
export function watchHeldPresses(): void {
    const options = { capture: true, passive: true };
    const follow = (event: PointerEvent) => pressing.set(event.pointerId, event);
    const onDown = (event: PointerEvent) => {
        // The first finger on the screen. An earlier one was lifted while the page got no events.
        if (event.isPrimary) pressing.clear();
        follow(event);
    };
    const onMove = (event: PointerEvent) => pressing.has(event.pointerId) && follow(event);
    const onUp = ({ pointerId }: PointerEvent) => pressing.delete(pointerId);
    listen(window, 'pointerdown', onDown, options);
    listen(window, 'pointermove', onMove, options);
    for (const type of ['pointerup', 'pointercancel']) listen(window, type, onUp, options);
}

/** Whether a press falls on an element, or on the map, where the next one may be anywhere. */
const isPressOn = (element: HTMLElement, press: MouseEvent): boolean =>
    press.target === Renderer.canvas || isPointerIn(element.getBoundingClientRect(), press);

/** Whether a press falls on an element, or so near that the next one may hit it by accident. */
function isPressNear(element: HTMLElement, press: MouseEvent): boolean {
    const { x, y, width, height } = element.getBoundingClientRect();
    const { px } = DOUBLE_TAP;
    return isPointerIn(new DOMRect(x - px, y - px, width + 2 * px, height + 2 * px), press);
}

/** Finds what is being pressed. A finger that holds a control, such as the joystick, cancels its events. */
const listResting = () => [...pressing.values()].filter((press) => !press.defaultPrevented);

/** Whether an element takes no keys yet, and perhaps no presses. */
export const isHeldBack = (element: HTMLElement): boolean => held.has(element);

export const listHeldBack = (): HTMLElement[] => [...held.keys()];

/** Whether an element lies beneath another one that has opened by itself and may still let presses through. */
const isBeneathHeld = (element: HTMLElement): boolean =>
    listHeldBack().some(
        (other) =>
            compareHeights(other, element) < 0 &&
            overlap(other.getBoundingClientRect(), element.getBoundingClientRect()),
    );

/** Lets an element take presses and keys at once, because the player has asked for it after all. */
export const endHold = (element: HTMLElement): void => held.get(element)?.();

/**
 * Keeps presses and keys from something that has opened without the player having asked for it, until none has fallen on
 * it or on the map for half a second. Meanwhile they go where they would have gone without it: a player who taps on the
 * map again and again, here and there, must not hit a button that has just opened. Nor must one whose finger rests there
 * and comes down again. After two seconds in which the player has only pressed beside it, it takes presses, but still
 * leaves the map and the keys to a player who goes on without a pause. Returns a function that ends all this without
 * calling `onReady`.
 */
export function holdBack(element: HTMLElement, onReady = () => {}): () => void {
    let quietMs = 0;
    let seenMs = 0;
    /** Whether a press has come since the last frame. The time before it doesn't count as quiet. */
    let wasPressed = false;
    let lastFrame: number | undefined;
    const onPress = (event: MouseEvent) => {
        if (isPressOn(element, event)) wasPressed = true;
        // Whoever fights what lies beneath it goes on doing so.
        if (element.inert && isPressNear(element, event)) seenMs = 0;
    };
    const onKey = (event: KeyboardEvent) => {
        // Whoever answers a dealer by Enter again and again looks at the dealer.
        if (event.keyCode !== KeyState.ENTER && !isEscape(event)) return;
        wasPressed = true;
        seenMs = 0;
    };
    const stops = [
        ...PRESSES.map((type) => listen(window, type, onPress, { capture: true, passive: true })),
        listen(window, 'keydown', onKey, { capture: true }),
    ];
    const takePresses = () => {
        if (!element.inert) return;
        element.inert = false;
        awaitFirstPress(element);
    };
    const stop = () => {
        cancelAnimationFrame(frame);
        for (const stopListening of stops) stopListening();
        if (held.get(element) !== end) return;
        held.delete(element);
        element.inert = false;
    };
    const end = () => {
        stop();
        onReady();
    };
    const onFrame = (time: number) => {
        const frameMs = Math.min(time - (lastFrame ?? time), LONGEST_FRAME_MS);
        lastFrame = time;
        const resting = listResting();
        const isPressed = resting.some((press) => isPressOn(element, press));
        quietMs = isPressed || wasPressed ? 0 : quietMs + frameMs;
        wasPressed = false;
        // A finger hides what it rests on.
        if (!resting.some((press) => isPointerIn(element.getBoundingClientRect(), press))) seenMs += frameMs;
        if (isBeneathHeld(element)) {
            element.inert = true;
            seenMs = 0;
        }
        const isQuiet = quietMs >= QUIET_MS;
        if (isQuiet || (seenMs >= SEEN_MS && !isPressed)) takePresses();
        if (isQuiet) end();
        else frame = requestAnimationFrame(onFrame);
    };
    let frame = requestAnimationFrame(onFrame);
    // Nothing inside an inert element lies under the pointer, or gets the keyboard.
    element.inert = true;
    held.set(element, end);
    return stop;
}
