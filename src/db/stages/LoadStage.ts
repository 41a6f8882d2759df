/** Where a stage counts its loads. */
interface LoadCounter {
    count: number;
    index: number;
}

interface LoadStageEvents {
    onProgress(done: number, total: number): void;
    /** Called each time that no load is left; a load may start others as it ends. */
    onComplete(): void;
}

/** Loads that run side by side and are counted together. */
export class LoadStage {
    private readonly counter: LoadCounter;
    private readonly events: LoadStageEvents;
    private uncounted = 0;
    private hasStarted = false;
    private isCancelled = false;

    constructor(counter: LoadCounter, events: LoadStageEvents) {
        this.counter = counter;
        this.events = events;
        counter.count = 0;
        counter.index = 0;
    }

    /** Nothing runs, whether it is counted or not. */
    get isIdle(): boolean {
        return this.hasStarted && this.uncounted === 0 && this.counter.index === this.counter.count;
    }

    /** Counts a load that begins; the function it returns ends it, and does nothing more when it is called again. */
    begin(): () => void {
        if (!this.isCancelled) this.counter.count++;
        let isRunning = true;
        return () => {
            if (this.isCancelled || !isRunning) return;
            isRunning = false;
            this.counter.index++;
            this.events.onProgress(this.counter.index, this.counter.count);
            this.completeWhenDone();
        };
    }

    /** The same for a load that completion doesn't wait for. */
    beginUncounted(): () => void {
        this.uncounted++;
        return () => {
            this.uncounted--;
        };
    }

    /** To be called after the last start. A cached file is there at once, so until then the counts may look complete. */
    finishStarting(): void {
        this.hasStarted = true;
        if (!this.isCancelled) this.completeWhenDone();
    }

    /** Loads that still run no longer count: a later stage has the counter now. */
    cancel(): void {
        this.isCancelled = true;
    }

    private completeWhenDone(): void {
        if (this.hasStarted && this.counter.index === this.counter.count) this.events.onComplete();
    }
}
