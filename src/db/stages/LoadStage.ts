interface LoadCounter {
    count: number;
    index: number;
}

interface LoadStageEvents {
    onProgress(done: number, total: number): void;
    /** Called whenever no load is left. This can happen several times, since a load may start others at its end. */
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

/** Loads that run at the same time and are counted together. One that fails is reported and counts as done. */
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

    /** Whether no load is running, counted or not. */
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

    /** Runs a load for which the stage doesn't wait. */
    async runUncounted(load: Load): Promise<void> {
        this.uncounted++;
        await finish(load);
        this.uncounted--;
    }

    /** Stops counting the running loads, because a later stage uses the counters now. */
    cancel(): void {
        this.isCancelled = true;
    }
}
