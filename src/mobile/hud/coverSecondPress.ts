import { keepFromMap } from '../../controls/touch/keepFromMap';
import { after } from '../../core/after';
import { DOUBLE_TAP } from '../../ui/kit/onSinglePress';
import { createPressCover, findLastPress } from '../../ui/window/coverLastPress';
import { Layer, leaveLayer, placeOnTop } from '../../ui/window/layers';

/** For so long after something has come into sight, a press in the same place is the second one on what has opened it. */
const SECOND_PRESS_MS = 400;

/**
 * Covers the place where the player has just pressed, since whatever opens there must not take the second press of a
 * double press. Returns a function that takes the cover away before its time.
 */
export function coverSecondPress(durationMs = SECOND_PRESS_MS): () => void {
    const press = findLastPress();
    if (!press) return () => {};
    const cover = keepFromMap(createPressCover());
    const clipPath = `circle(${DOUBLE_TAP.px}px at ${press.x}px ${press.y}px)`;
    Object.assign(cover.style, { position: 'fixed', inset: '0', clipPath });
    const uncover = () => {
        cover.remove();
        leaveLayer(cover);
    };
    document.body.append(cover);
    placeOnTop(cover, Layer.UNCOVERED);
    requestAnimationFrame(() => after(durationMs, uncover));
    return uncover;
}
