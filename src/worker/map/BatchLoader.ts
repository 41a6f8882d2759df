import type { RequestPool } from './RequestPool';

const PAUSE_EVERY = 50;
const PAUSE_MS = 4;

/** Loads a list of files, several at once. The result for a file that can't be loaded is null. */
export class BatchLoader {
    /**
     * The number of files that were started after another one had finished, in all lists together. It decides when to
     * pause.
     */
    static count = 0;

    onprogress: (done: number, count: number) => void = () => {};
    onload: (results: unknown[], names: readonly string[]) => void = () => {};

    readonly parallelDownload = 6;
    readonly files: readonly string[];
    readonly requests: RequestPool;
    readonly count: number;
    readonly out: unknown[];
    /** The number of finished files. */
    offset = 0;
    private readonly list: string[];

    constructor(files: readonly string[], requests: RequestPool) {
        this.files = files;
        this.requests = requests;
        this.count = files.length;
        this.out = new Array(files.length);
        this.list = [...files];
    }

    start(): void {
        if (this.count === 0) {
            this.onload([], []);
            return;
        }
        for (let i = Math.min(this.count, this.parallelDownload); i > 0; i--) this.loadNext();
    }

    private async loadNext(): Promise<void> {
        const name = this.list.shift();
        // During a short pause, the loads that run beside this one may have taken the last files.
        if (name === undefined) return;
        this.out[this.files.indexOf(name)] = await this.requests.take(name);
        this.offset++;
        this.onprogress(this.offset, this.count);
        if (this.offset === this.count) this.onload(this.out, this.files);
        else if (this.list.length > 0) this.continue();
    }

    /** Starts the next file. There is a short pause now and then, so that the worker can also receive messages. */
    private continue(): void {
        BatchLoader.count++;
        if (BatchLoader.count % PAUSE_EVERY === 0) setTimeout(() => this.loadNext(), PAUSE_MS);
        else this.loadNext();
    }
}
