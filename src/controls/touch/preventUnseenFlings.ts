import { listen } from '../../core/listen';

/** A finger that strays less may still mean a tap, which some browsers take back when a move is cancelled. */
const TAP_SLOP_PIXELS = 12;

/** Whether the page has told the browser to scroll nothing under this finger. */
function forbidsPanning(event: TouchEvent): boolean {
    for (const element of event.composedPath()) {
        if (!(element instanceof Element)) continue;
        const { touchAction, overflowX, overflowY } = getComputedStyle(element);
        if (touchAction === 'none') return true;
        // What scrolls by itself may do so whatever stands above it.
        if (/auto|scroll/.test(overflowX + overflowY)) return false;
    }
    return false;
}

/**
 * After a quick swipe over `touch-action: none` the browser flings although nothing moves, and for a second or so takes
 * the next tap, wherever it falls, as meant to stop that: it makes no click. A swipe whose moves are cancelled has no fling.
 */
export function preventUnseenFlings(): () => void {
    let start: Touch | undefined;
    const onTouchStart = (event: TouchEvent) => {
        start = forbidsPanning(event) ? event.changedTouches[0] : undefined;
    };
    const onTouchMove = (event: TouchEvent) => {
        if (!start || !event.cancelable) return;
        const { pageX, pageY } = event.changedTouches[0];
        if (Math.hypot(pageX - start.pageX, pageY - start.pageY) > TAP_SLOP_PIXELS) event.preventDefault();
    };
    const stops = [
        listen(window, 'touchstart', onTouchStart, { capture: true, passive: true }),
        listen(window, 'touchmove', onTouchMove, { capture: true, passive: false }),
    ];
    return () => {
        for (const stop of stops) stop();
    };
}
