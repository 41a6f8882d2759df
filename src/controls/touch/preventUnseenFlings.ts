import { listen } from '../../core/listen';

/**
 * A finger that moves less than this may still be tapping. Some browsers drop the tap when its movement is cancelled.
 */
const TAP_SLOP_PIXELS = 12;

/** Whether the element under the finger tells the browser not to scroll (`touch-action: none`). */
function forbidsPanning(event: TouchEvent): boolean {
    for (const element of event.composedPath()) {
        if (!(element instanceof Element)) continue;
        // The browser moves a slider only if the movement isn't cancelled.
        if (element.matches('input[type="range"]')) return false;
        const { touchAction, overflowX, overflowY } = getComputedStyle(element);
        if (touchAction === 'none') return true;
        const { scrollWidth, clientWidth, scrollHeight, clientHeight } = element;
        // An element whose content is larger than itself may scroll, whatever the styles of the elements around it say.
        const hasMore = scrollWidth > clientWidth || scrollHeight > clientHeight;
        if (hasMore && /auto|scroll/.test(overflowX + overflowY)) return false;
    }
    return false;
}

/**
 * Cancels the movements of swipes over elements with `touch-action: none`. After a quick swipe there the browser
 * believes that something still scrolls, though nothing does. For about a second it then takes the next tap as meant to
 * stop this, and sends no click.
 */
export function preventUnseenFlings(): () => void {
    /** Where each finger came down. */
    const starts = new Map<number, Touch>();
    const onTouchStart = (event: TouchEvent) => {
        const isPanningForbidden = forbidsPanning(event);
        for (const touch of event.changedTouches) {
            if (isPanningForbidden) starts.set(touch.identifier, touch);
            else starts.delete(touch.identifier);
        }
    };
    const onTouchMove = (event: TouchEvent) => {
        if (!event.cancelable) return;
        const { identifier, pageX, pageY } = event.changedTouches[0];
        const start = starts.get(identifier);
        if (start && Math.hypot(pageX - start.pageX, pageY - start.pageY) > TAP_SLOP_PIXELS) event.preventDefault();
    };
    const stops = [
        listen(window, 'touchstart', onTouchStart, { capture: true, passive: true }),
        listen(window, 'touchmove', onTouchMove, { capture: true, passive: false }),
    ];
    return () => {
        for (const stop of stops) stop();
    };
}
