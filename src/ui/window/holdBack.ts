import { KeyState } from '../../core/input/KeyState';
import { listen } from '../../core/listen';
import { Renderer } from '../../renderer/frame/Renderer';
import { isEscape } from '../kit/keys';
import { isPointerIn } from './elementStyle';

/** How long something must be in sight, without a press on it, before it takes presses. */
const QUIET_MS = 500;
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

/** Whether a finger rests on an element or the map. One that holds a control, such as the joystick, cancels its events. */
const isRestingOn = (element: HTMLElement, press: PointerEvent) => !press.defaultPrevented && isPressOn(element, press);

/** Whether an element takes no presses and no keys yet. */
export const isHeldBack = (element: HTMLElement): boolean => held.has(element);

export const listHeldBack = (): HTMLElement[] => [...held.keys()];

/** Lets an element take presses and keys at once, because the player has asked for it after all. */
export const endHold = (element: HTMLElement): void => held.get(element)?.();

/**
 * Keeps presses and keys from something that has opened without the player having asked for it, until none has fallen on
 * it or on the map for half a second. Meanwhile they go where they would have gone without it: a player who taps on the
 * map again and again, here and there, must not hit a button that has just opened. Nor must one whose finger rests there
 * and comes down again. Returns a function that ends this without calling `onReady`.
 */
export function holdBack(element: HTMLElement, onReady = () => {}): () => void {
    let quietMs = 0;
    let lastFrame: number | undefined;
    const startAgain = () => {
        quietMs = 0;
        lastFrame = undefined;
    };
    const onPress = (event: MouseEvent) => {
        if (isPressOn(element, event)) startAgain();
    };
    const onKey = (event: KeyboardEvent) => {
        if (event.keyCode === KeyState.ENTER || isEscape(event)) startAgain();
    };
    const stops = [
        ...PRESSES.map((type) => listen(window, type, onPress, { capture: true, passive: true })),
        listen(window, 'keydown', onKey, { capture: true }),
    ];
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
        quietMs += Math.min(time - (lastFrame ?? time), LONGEST_FRAME_MS);
        lastFrame = time;
        if (quietMs >= QUIET_MS && [...pressing.values()].some((press) => isRestingOn(element, press))) startAgain();
        if (quietMs >= QUIET_MS) end();
        else frame = requestAnimationFrame(onFrame);
    };
    let frame = requestAnimationFrame(onFrame);
    // Nothing inside an inert element lies under the pointer, or gets the keyboard.
    element.inert = true;
    held.set(element, end);
    return stop;
}
