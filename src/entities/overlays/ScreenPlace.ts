/**
 * Remembers where an element stands on the page. Placing happens in every frame, so styles are written only when they
 * change.
 */
export class ScreenPlace {
    private left = Number.NaN;
    private top = Number.NaN;

    /** Moves the element to a place in pixels. Fractions are cut off. */
    move({ style }: HTMLElement, left: number, top: number): void {
        const x = Math.trunc(left);
        const y = Math.trunc(top);
        if (x !== this.left) style.left = `${x}px`;
        if (y !== this.top) style.top = `${y}px`;
        this.left = x;
        this.top = y;
    }

    /** Leaves the element's place to the stylesheet. */
    reset({ style }: HTMLElement): void {
        style.left = style.top = '';
        this.left = this.top = Number.NaN;
    }
}
