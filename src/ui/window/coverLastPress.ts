import { after } from '../../core/after';
import { listen } from '../../core/listen';
import { DOUBLE_TAP } from '../kit/onSinglePress';
import { leaveLayer, placeBeneathAll } from './layers';

const SECOND_PRESS_MS = 400;
const PRESSES = [
    ...['pointerdown', 'pointerup', 'touchstart', 'touchend', 'mousedown', 'mouseup'],
    ...['click', 'dblclick', 'contextmenu'],
];

interface Press {
    readonly x: number;
    readonly y: number;
    /** The pressed element and all around it. */
    readonly path: readonly EventTarget[];
}

let lastPresses = new WeakMap<EventTarget, Press>();
const covers = new WeakSet<EventTarget>();

/** Whether an element was made by `createPressCover`. */
export const isPressCover = (target: EventTarget | null): boolean => target !== null && covers.has(target);

/** Creates an element that takes presses for a moment. The joystick and the gamepad's pointer see through it. */
export function createPressCover(): HTMLElement {
    const element = document.createElement('div');
    // Else the browser would take the thumb on the joystick for one that scrolls.
    element.style.touchAction = 'none';
    covers.add(element);
    return element;
}

/** Starts to remember the last press on each element. Called once when the page starts. */
export function watchLastPresses(): void {
    const remember = (event: MouseEvent) => {
        const press = { x: event.clientX, y: event.clientY, path: event.composedPath() };
        for (const element of press.path) lastPresses.set(element, press);
    };
    // The gamepad sends mouse events only.
    for (const type of ['pointerdown', 'mousedown']) listen(window, type, remember, { capture: true, passive: true });
    // What a key closes makes room for the next press, which is then the first one there.
    const forget = ({ repeat }: KeyboardEvent) => {
        if (!repeat) lastPresses = new WeakMap();
    };
    listen(window, 'keydown', forget, { capture: true });
}

/** Finds the place of the last press on the page. Undefined if a key was pressed since. */
export const findLastPress = (): Pick<Press, 'x' | 'y'> | undefined => lastPresses.get(window);

/**
 * Finds the part of a closing element that was pressed: the outermost one that doesn't fill the screen. What does is a
 * backdrop, or only catches presses beside the other parts.
 */
function findPressedArea(closing: HTMLElement, { x, y, path }: Press): DOMRect | undefined {
    const parts = path.slice(0, path.indexOf(closing) + 1).filter((part) => part instanceof Element);
    const areas = parts.reverse().map((part) => part.getBoundingClientRect());
    return areas.find(({ left, top, right, bottom }) => {
        const isScreen = left <= 0 && top <= 0 && right >= window.innerWidth && bottom >= window.innerHeight;
        return !isScreen && x >= left && x <= right && y >= top && y <= bottom;
    });
}

/** Keeps presses from what lies beneath a part of the page, except from other windows. */
export function coverArea({ left, top, width, height }: DOMRect, durationMs: number, clipPath = ''): void {
    const element = createPressCover();
    Object.assign(element.style, {
        position: 'fixed',
        left: `${left}px`,
        top: `${top}px`,
        width: `${width}px`,
        height: `${height}px`,
        clipPath,
    });
    const swallow = (event: Event) => {
        if (event.target !== element) return;
        event.preventDefault();
        event.stopPropagation();
    };
    // The cover itself has no listeners, because a browser moves a touch to a near element that reacts to presses.
    const stops = PRESSES.map((type) => listen(window, type, swallow, { capture: true, passive: false }));
    document.body.append(element);
    placeBeneathAll(element);
    after(durationMs, () => {
        for (const stop of stops) stop();
        element.remove();
        leaveLayer(element);
    });
}

/**
 * To be called when something closes that lies over the map or the phone's controls, while it is still in sight. For a
 * moment, these take no press in the place where it was pressed last: whoever presses a button twice must not hit what
 * lay beneath it.
 */
export function coverLastPress(closing: HTMLElement): void {
    const press = lastPresses.get(closing);
    const area = press && findPressedArea(closing, press);
    if (!area) return;
    lastPresses.delete(closing);
    const { x, y } = press;
    coverArea(area, SECOND_PRESS_MS, `circle(${DOUBLE_TAP.px}px at ${x - area.left}px ${y - area.top}px)`);
}
