import { windowArea } from '../window/windowArea';

/** Differences up to this size come from rounding, and are ignored. */
const SLACK_PX = 1;

/** The scale at which an element is drawn. Dividing a distance on the screen by it gives the element's own pixels. */
export function getScale(element: HTMLElement): number {
    const { offsetWidth } = element;
    const { width } = element.getBoundingClientRect();
    return Math.abs(width - offsetWidth) > SLACK_PX && offsetWidth > 0 ? width / offsetWidth : 1;
}

/** Converts a point of the page (`clientX`, `clientY`) to an element's own pixels, counted from its top left corner. */
export function toLocalPoint(element: HTMLElement, x: number, y: number): { x: number; y: number } {
    const { left, top } = element.getBoundingClientRect();
    const scale = getScale(element);
    return { x: (x - left) / scale, y: (y - top) / scale };
}

/** How far to move something that reaches from `start` to `end`, so that it lies between 0 and `size`. */
const findShift = (start: number, end: number, size: number): number => Math.max(Math.min(size - end, 0), -start);

/**
 * Shrinks an element that is larger than the screen, so that every control can be reached. Its top left corner stays in
 * place, so `left` and `top` are still pixels of the screen. An element that the player can't move is also shifted into
 * the screen, while its stored position stays. Returns whether the scale has changed.
 */
export function keepWithinReach(element: HTMLElement, isMovable = true): boolean {
    const { style } = element;
    const { innerWidth } = window;
    const { height } = windowArea;
    const scaleBefore = style.scale;
    const { offsetWidth: fullWidth, offsetHeight: fullHeight } = element;
    if (fullWidth === 0 || fullHeight === 0) return false;
    const fits = fullWidth <= innerWidth + SLACK_PX && fullHeight <= height + SLACK_PX;
    if (fits && !scaleBefore) return false;

    style.scale = fits ? '' : String(Math.min(innerWidth / fullWidth, height / fullHeight));
    style.transformOrigin = fits ? '' : '0 0';
    style.translate = '';
    if (!fits && !isMovable) {
        const { left, top, right, bottom } = element.getBoundingClientRect();
        style.translate = `${findShift(left, right, innerWidth)}px ${findShift(top, bottom, height)}px`;
    }
    return style.scale !== scaleBefore;
}
