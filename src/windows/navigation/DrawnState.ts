/** A canvas may lose its picture without notice, so it is drawn again after this time. */
const RENEW_MS = 1000;

/**
 * The values that a canvas shows. They are noted in every frame, and the canvas is drawn again only if one has changed.
 */
export class DrawnState {
    private readonly values: unknown[] = [];
    private count = 0;
    private isStale = true;

    /** Has the canvas drawn again after a change that none of the noted values shows. */
    expire(): void {
        this.isStale = true;
    }

    note(value: unknown): void {
        if (this.values[this.count] !== value) {
            this.values[this.count] = value;
            this.isStale = true;
        }
        this.count++;
    }

    /** Call this once all values of a frame are noted. True when the canvas must be drawn again. */
    isOutdated(tick: number): boolean {
        this.note(Math.floor(tick / RENEW_MS));
        const { isStale } = this;
        this.isStale = false;
        this.count = 0;
        return isStale;
    }
}
