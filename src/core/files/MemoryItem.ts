import { clock } from '../clock';

export type LoadListener<Data = unknown> = (data: Data) => void;
export type ErrorListener = (error: string) => void;

/** The pause after a first failure, before the file is requested again. Each further failure doubles it. */
const FIRST_PAUSE_MS = 3_000;
const LONGEST_PAUSE_MS = 60_000;
/** After this many failures, which take over five minutes, the file is given up. */
const MAX_FAILURES = 10;

/** Calls every listener, even when one throws: the others wait for the same file. */
function callEach<Value>(listeners: readonly ((value: Value) => void)[], value: Value): void {
    for (const listener of listeners) {
        try {
            listener(value);
        } catch (error) {
            console.error('[MemoryManager] A listener of a loaded file failed:', error);
        }
    }
}

/** One file of the memory cache: pending until its data or an error has arrived. */
export class MemoryItem {
    error = '';
    complete = false;
    /** The game's time of the last use, in milliseconds. */
    lastTimeUsed = 0;
    private content: unknown;
    private failed = false;
    private failureCount = 0;
    /** The connection failed, but not too often yet, so the file is worth another request. */
    private mayCome = false;
    private askAgainAt = 0;
    private loadListeners: LoadListener[] = [];
    private errorListeners: ErrorListener[] = [];
    /** Load listeners that keep waiting after a failure. */
    private readonly patient = new Set<LoadListener>();

    constructor(onload?: LoadListener, onerror?: ErrorListener) {
        if (onload) this.addEventListener('load', onload);
        if (onerror) this.addEventListener('error', onerror);
    }

    get data(): unknown {
        this.lastTimeUsed = clock.now();
        return this.content;
    }

    /** Whether somebody still waits for the file after a failure. */
    get isAwaited(): boolean {
        return this.failed && this.loadListeners.length > 0;
    }

    /** The pause before another request after a failed connection; undefined when a request can't help. */
    get retryDelayMs(): number | undefined {
        return this.failed && this.mayCome ? Math.max(this.askAgainAt - clock.now(), 0) : undefined;
    }

    /** The file's data. Unlike `data`, reading it doesn't count as a use. */
    peek(): unknown {
        return this.content;
    }

    /** Adds a listener, or calls it at once when the file has already loaded or failed. */
    addEventListener(event: 'load', listener: LoadListener): void;
    addEventListener(event: 'error', listener: ErrorListener): void;
    addEventListener(event: string, listener: LoadListener | ErrorListener): void {
        if (typeof listener !== 'function') {
            throw new Error('MemoryItem::addEventListener() - callback must be a function !');
        }
        switch (event.toLowerCase()) {
            case 'load':
                if (!this.complete) this.loadListeners.push(listener as LoadListener);
                else if (!this.failed) (listener as LoadListener)(this.data);
                break;
            case 'error':
                if (!this.complete) this.errorListeners.push(listener as ErrorListener);
                else if (this.failed) (listener as ErrorListener)(this.error);
                break;
            default:
                throw new Error(`MemoryItem::addEventListener() - Invalid event "${event}" used.`);
        }
    }

    /** Calls the listener with the data, even if the file arrives only after a failure. */
    waitFor(listener: LoadListener): void {
        if (this.complete && !this.failed) {
            listener(this.data);
        } else if (!this.complete || this.mayCome) {
            this.patient.add(listener);
            this.loadListeners.push(listener);
        }
    }

    /** Makes the file pending again if its last failure is old enough; tells whether it was. */
    forgetFailure(): boolean {
        if (!this.failed || clock.now() < this.askAgainAt) return false;
        this.failed = false;
        this.complete = false;
        return true;
    }

    onload(data: unknown): void {
        this.content = data;
        this.failureCount = 0;
        this.finish(data === undefined || data === null || data === '');
        const listeners = this.loadListeners;
        this.loadListeners = [];
        this.errorListeners = [];
        this.patient.clear();
        callEach(listeners, data);
    }

    /**
     * Ends the file without data. The error text may be missing. `isLost` means that the file may arrive if it is
     * requested again.
     */
    onerror(error: string | null | undefined, isLost = false): void {
        this.error = error ?? '';
        this.failureCount++;
        this.mayCome = isLost && this.failureCount < MAX_FAILURES;
        const pauseMs = isLost ? FIRST_PAUSE_MS * 2 ** (this.failureCount - 1) : LONGEST_PAUSE_MS;
        this.askAgainAt = clock.now() + Math.min(pauseMs, LONGEST_PAUSE_MS);
        this.finish(true);
        const listeners = this.errorListeners;
        this.errorListeners = [];
        if (!this.mayCome) this.patient.clear();
        this.loadListeners = this.loadListeners.filter((listener) => this.patient.has(listener));
        callEach(listeners, this.error);
    }

    private finish(failed: boolean): void {
        this.failed = failed;
        this.complete = true;
        this.lastTimeUsed = clock.now();
    }
}
