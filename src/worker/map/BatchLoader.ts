import type { RequestPool } from './RequestPool';

const PAUSE_EVERY = 50;
const PAUSE_MS = 4;

/** Loads a list of files, several at once. A file that can't be loaded leaves null in its place. */
export class BatchLoader {
    /** Files that were started after another had ended, over all lists. */
    static count = 0;

    onprogress: (done: number, count: number) => void = () => {};
    onload: (results: unknown[], names: readonly string[]) => void = () => {};

    readonly parallelDownload = 6;
    readonly files: readonly string[];
    readonly requests: RequestPool;
    readonly count: number;
    readonly out: unknown[];
    /** How many files have ended. */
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
        // During a pause the others may have taken the last files.
        if (name === undefined) return;
        this.out[this.files.indexOf(name)] = await this.requests.take(name);
        this.offset++;
        this.onprogress(this.offset, this.count);
        if (this.offset === this.count) this.onload(this.out, this.files);
        else if (this.list.length > 0) this.continue();
    }

    /** Lets the worker breathe now and then, so that messages get through while a long list loads. */
    private continue(): void {
        BatchLoader.count++;
        if (BatchLoader.count % PAUSE_EVERY === 0) setTimeout(() => this.loadNext(), PAUSE_MS);
        else this.loadNext();
    }
}
