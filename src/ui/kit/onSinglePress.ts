/** Longer than the pause within a double tap, and wider than a finger's aim. */
const DOUBLE_TAP = { ms: 300, px: 30 } as const;

let lastTap: PointerEvent | undefined;
let isSecondTap = false;

const isNear = (a: PointerEvent, b: PointerEvent) =>
    b.timeStamp - a.timeStamp < DOUBLE_TAP.ms &&
    Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) < DOUBLE_TAP.px;

/** On a phone the browser may count every tap as a first one, and the first may have put another button there. */
function watchTap(event: Event): void {
    const tap = event instanceof PointerEvent && event.pointerType === 'touch' ? event : undefined;
    isSecondTap = Boolean(tap && lastTap && isNear(lastTap, tap));
    lastTap = isSecondTap ? undefined : tap;
}

/** Once a page. */
export function watchTaps(): void {
    window.addEventListener('click', watchTap, { capture: true });
}

/**
 * For a button whose press can't be taken back, or after which another button lies in its place: the second tap of a
 * double tap does nothing.
 */
export function onSinglePress(button: HTMLElement, act: () => void): void {
    button.addEventListener('click', ({ detail }) => detail <= 1 && !isSecondTap && act());
}
