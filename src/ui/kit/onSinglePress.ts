/** Two taps within this time and distance are a double tap. The values are a little larger than a finger needs. */
export const DOUBLE_TAP = { ms: 300, px: 30 } as const;
/**
 * The longest pause before a slow second tap. A button that gives something away takes no press for so long if it has
 * appeared in the place of another one.
 */
export const SLOW_SECOND_TAP_MS = 700;

let lastClick: Event | undefined;
let lastTap: PointerEvent | undefined;
let isSecondTap = false;
/** An element that lay under the player's presses for a while without taking them. */
let untouched: HTMLElement | undefined;
let isFirstPress = false;

/** Whether a press follows another one as quickly and closely as the second tap of a double tap. */
export const isNear = (a: MouseEvent, b: MouseEvent, ms: number = DOUBLE_TAP.ms) =>
    b.timeStamp - a.timeStamp < ms && Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) < DOUBLE_TAP.px;

/**
 * Recognises double taps. The browser's own count isn't reliable on a phone, and the second tap may hit another button
 * that has just appeared under the finger.
 */
function watchTap(event: Event): void {
    // While a click is being handled, a button may press another one, which then belongs to the same tap.
    if (lastClick?.eventPhase) return;
    lastClick = event;
    isFirstPress = untouched !== undefined && event.composedPath().includes(untouched);
    untouched = undefined;
    const tap = event instanceof PointerEvent && event.pointerType === 'touch' ? event : undefined;
    isSecondTap = Boolean(tap && lastTap && !isFirstPress && isNear(lastTap, tap));
    lastTap = isSecondTap ? undefined : tap;
}

/** Starts to watch taps. Called once when the page starts. */
export function watchTaps(): void {
    window.addEventListener('click', watchTap, { capture: true });
}

/** Lets the next press be a first one if it hits this element, although quick ones in the same place may precede it. */
export function awaitFirstPress(element: HTMLElement): void {
    untouched = element;
}

/**
 * Calls a function when a button is pressed, but ignores the second tap of a double tap. For buttons whose action can't
 * be undone, or where another button appears in the same place.
 */
export function onSinglePress(button: HTMLElement, act: () => void): void {
    button.addEventListener('click', ({ detail }) => (detail <= 1 || isFirstPress) && !isSecondTap && act());
}
