/** A function that is called in every frame with the game tick. */
export type FrameCallback = (tick: number, gl: WebGL2RenderingContext) => void;

/** The frame callbacks in order, each at most once. They can be added and removed while the callbacks run. */
export class FrameCallbacks {
    private readonly list: FrameCallback[] = [];
    private next = 0;
    /** The number of callbacks in the current run. Those behind it were added meanwhile and wait for the next run. */
    private end = 0;

    add(callback: FrameCallback): void {
        if (!this.list.includes(callback)) this.list.push(callback);
    }

    remove(callback: FrameCallback): void {
        const index = this.list.indexOf(callback);
        if (index < 0) return;
        this.list.splice(index, 1);
        if (index < this.next) this.next--;
        if (index < this.end) this.end--;
    }

    clear(): void {
        this.list.length = this.next = this.end = 0;
    }

    /**
     * Calls all callbacks. After an error, `onError` decides whether to continue. Returns whether the run was
     * completed.
     */
    run(tick: number, gl: WebGL2RenderingContext, onError: (error: unknown) => boolean): boolean {
        this.end = this.list.length;
        this.next = 0;
        while (this.next < this.end) {
            const callback = this.list[this.next++];
            try {
                callback(tick, gl);
            } catch (error) {
                if (!onError(error)) return false;
            }
        }
        return true;
    }
}
