/** Called in every drawn frame with the game tick. */
export type FrameCallback = (tick: number, gl: WebGL2RenderingContext) => void;

/** The frame callbacks in order, each at most once. They may add and remove callbacks while they run. */
export class FrameCallbacks {
    private readonly list: FrameCallback[] = [];
    private next = 0;
    /** What stands from here on was added during the pass, and waits for the next one. */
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

    /** Calls each; when one throws, `onError` says whether the pass goes on. Returns whether it went through. */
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
