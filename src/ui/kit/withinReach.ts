/** A window that covers the screen may be a fraction of a pixel larger. */
const SLACK_PX = 1;

/** How much smaller than its layout an element is drawn. Distances on the screen are divided by it to give its own. */
export function getScale(element: HTMLElement): number {
    const { offsetWidth } = element;
    const { width } = element.getBoundingClientRect();
    return Math.abs(width - offsetWidth) > SLACK_PX && offsetWidth > 0 ? width / offsetWidth : 1;
}

/** A point of the viewport (`clientX`, `clientY`) in an element's own pixels, from its top left corner. */
export function toLocalPoint(element: HTMLElement, x: number, y: number): { x: number; y: number } {
    const { left, top } = element.getBoundingClientRect();
    const scale = getScale(element);
    return { x: (x - left) / scale, y: (y - top) / scale };
}

/** How far a span has to move to lie between 0 and `size`. */
const findShift = (start: number, end: number, size: number): number => Math.max(Math.min(size - end, 0), -start);

/**
 * Draws what is larger than the screen as much smaller as it takes, so that every control can be reached. It shrinks
 * towards its top left corner: `left` and `top` stay pixels of the screen. What the player cannot move is shifted into
 * the screen as well, without a change to the place that it was given. Returns whether the scale is another now.
 */
export function keepWithinReach(element: HTMLElement, isMovable = true): boolean {
    const { style } = element;
    const { innerWidth, innerHeight } = window;
    const scaleBefore = style.scale;
    const { offsetWidth: fullWidth, offsetHeight: fullHeight } = element;
    if (fullWidth === 0 || fullHeight === 0) return false;
    const fits = fullWidth <= innerWidth + SLACK_PX && fullHeight <= innerHeight + SLACK_PX;
    if (fits && !scaleBefore) return false;

    style.scale = fits ? '' : String(Math.min(innerWidth / fullWidth, innerHeight / fullHeight));
    style.transformOrigin = fits ? '' : '0 0';
    style.translate = '';
    if (!fits && !isMovable) {
        const { left, top, right, bottom } = element.getBoundingClientRect();
        style.translate = `${findShift(left, right, innerWidth)}px ${findShift(top, bottom, innerHeight)}px`;
    }
    return style.scale !== scaleBefore;
}
