const PRESSES = ['mousedown', 'mouseup', 'touchstart', 'touchend', 'pointerdown', 'pointerup', 'click'];
const KEYS = ['keydown', 'keyup'];

const stop = (event: Event) => event.stopPropagation();

/**
 * Keeps presses on an element from the map beneath it. With `keys`, typing in the element starts no shortcuts either.
 */
export function keepFromMap<E extends HTMLElement>(element: E, { keys = false } = {}): E {
    for (const type of keys ? [...PRESSES, ...KEYS] : PRESSES) element.addEventListener(type, stop, { passive: true });
    return element;
}

/** Keeps an event from all other handlers, and cancels what the browser would do with it. */
export function swallow(event: Event): void {
    if (event.cancelable) event.preventDefault();
    event.stopImmediatePropagation();
}
