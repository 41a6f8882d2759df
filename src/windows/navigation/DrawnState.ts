/** A canvas may lose its picture without a word. */
const RENEW_MS = 1000;

/** What a canvas shows, noted value by value in every frame, so that it is drawn anew only when something changed. */
export class DrawnState {
    private readonly values: unknown[] = [];
    private count = 0;
    private isStale = true;

    /** For what is not noted. */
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

    /** Ends a frame's notes, and tells whether they call for a new picture. */
    isOutdated(tick: number): boolean {
        this.note(Math.floor(tick / RENEW_MS));
        const { isStale } = this;
        this.isStale = false;
        this.count = 0;
        return isStale;
    }
}
