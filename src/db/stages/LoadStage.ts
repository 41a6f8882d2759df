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

type Load = () => Promise<unknown>;

async function finish(load: Load): Promise<void> {
    try {
        await load();
    } catch (error) {
        console.error('[DBManager] A load of tables failed:', error);
    }
}

/** Loads that run side by side and are counted together. One that fails is reported, and counts as done. */
export class LoadStage {
    private readonly counter: LoadCounter;
    private readonly events: LoadStageEvents;
    private uncounted = 0;
    private isCancelled = false;

    constructor(counter: LoadCounter, events: LoadStageEvents) {
        this.counter = counter;
        this.events = events;
        counter.count = 0;
        counter.index = 0;
    }

    /** Nothing runs, whether it is counted or not. */
    get isIdle(): boolean {
        return this.uncounted === 0 && this.counter.index === this.counter.count;
    }

    async run(load: Load): Promise<void> {
        if (!this.isCancelled) this.counter.count++;
        await finish(load);
        if (this.isCancelled) return;
        this.counter.index++;
        this.events.onProgress(this.counter.index, this.counter.count);
        if (this.counter.index === this.counter.count) this.events.onComplete();
    }

    /** Runs a load that completion doesn't wait for. */
    async runUncounted(load: Load): Promise<void> {
        this.uncounted++;
        await finish(load);
        this.uncounted--;
    }

    /** Loads that still run no longer count: a later stage has the counter now. */
    cancel(): void {
        this.isCancelled = true;
    }
}
