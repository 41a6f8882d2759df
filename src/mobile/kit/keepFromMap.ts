const PRESSES = ['mousedown', 'mouseup', 'touchstart', 'touchend', 'pointerdown', 'pointerup', 'click'];
const KEYS = ['keydown', 'keyup'];

const stop = (event: Event) => event.stopPropagation();

/** Presses on the element and in it neither walk nor pick on the map; with `keys`, typing in it starts no shortcut. */
export function keepFromMap<E extends HTMLElement>(element: E, { keys = false } = {}): E {
    for (const type of keys ? [...PRESSES, ...KEYS] : PRESSES) element.addEventListener(type, stop, { passive: true });
    return element;
}

/** No other handler sees the event, and the browser does nothing with it. */
export function swallow(event: Event): void {
    if (event.cancelable) event.preventDefault();
    event.stopImmediatePropagation();
}
