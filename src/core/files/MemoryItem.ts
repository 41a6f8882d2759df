export type LoadListener<Data = unknown> = (data: Data) => void;
export type ErrorListener = (error: string) => void;

/** Calls every listener even when one throws: the others wait for the same file and would never hear of it. */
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
    /** Wall-clock time in milliseconds. */
    lastTimeUsed = 0;
    private content: unknown;
    private failed = false;
    private loadListeners: LoadListener[] = [];
    private errorListeners: ErrorListener[] = [];

    constructor(onload?: LoadListener, onerror?: ErrorListener) {
        if (onload) this.addEventListener('load', onload);
        if (onerror) this.addEventListener('error', onerror);
    }

    get data(): unknown {
        this.lastTimeUsed = Date.now();
        return this.content;
    }

    /** The data, without counting as a use. */
    peek(): unknown {
        return this.content;
    }

    /** Queues the listener, or calls it at once when the file has already ended that way. */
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

    onload(data: unknown): void {
        this.content = data;
        this.finish(data === undefined || data === null || data === '');
        const listeners = this.loadListeners;
        this.dropListeners();
        callEach(listeners, data);
    }

    /** The error may be missing: a file can end with neither data nor a reason. */
    onerror(error: string | null | undefined): void {
        this.error = error ?? '';
        this.finish(true);
        const listeners = this.errorListeners;
        this.dropListeners();
        callEach(listeners, this.error);
    }

    private finish(failed: boolean): void {
        this.failed = failed;
        this.complete = true;
        this.lastTimeUsed = Date.now();
    }

    private dropListeners(): void {
        this.loadListeners = [];
        this.errorListeners = [];
    }
}
