import { after } from '../../../core/after';
import type { RouteRequest, RouteStep } from '../../../worker/route/findRoute';
import type { FindPathMessage, PathResultMessage } from '../../../worker/route/PathFindingWorker';

const RESTART_MS = 1_000;

/** Sends requests to the path-finding worker. There is at most one worker, and one request at a time. */
export class PathSearch {
    private running: { readonly worker: Worker; readonly id: string } | undefined;
    private onPath: ((path: readonly RouteStep[]) => void) | undefined;
    /** The number of replies that will still come, although nobody waits for them any more. */
    private forgotten = 0;

    get isPending(): boolean {
        return this.onPath !== undefined;
    }

    start(): void {
        if (this.running) return;
        const worker = new Worker(new URL('../../../worker/route/PathFindingWorker.ts', import.meta.url), {
            type: 'module',
        });
        worker.onmessage = ({ data }: MessageEvent<PathResultMessage>) => this.receive(data);
        worker.onerror = (event) => {
            // An error without a message means that the worker's script could not be loaded. It is then started again.
            if (!(event instanceof ErrorEvent)) {
                after(RESTART_MS, () => this.replace(worker));
                return;
            }
            // After an error there is no reply, but the next request may succeed.
            if (this.forgotten > 0) this.forgotten--;
            else this.onPath = undefined;
        };
        this.running = { worker, id: String(Date.now()) };
    }

    stop(): void {
        this.running?.worker.terminate();
        this.running = this.onPath = undefined;
        this.forgotten = 0;
    }

    /** Asks for a path. Does nothing without a worker, or while another request is pending. */
    request(request: RouteRequest, onPath: (path: readonly RouteStep[]) => void): void {
        if (!this.running || this.isPending) return;
        this.onPath = onPath;
        const message: FindPathMessage = { type: 'findPath', ...request, workerId: this.running.id };
        this.running.worker.postMessage(message);
    }

    /** Ends the wait for the pending request. Its reply will be ignored. */
    forget(): void {
        if (this.isPending) this.forgotten++;
        this.onPath = undefined;
    }

    private replace(worker: Worker): void {
        if (this.running?.worker !== worker) return;
        this.stop();
        this.start();
    }

    private receive({ type, path, workerId }: PathResultMessage): void {
        if (type !== 'pathResult' || workerId !== this.running?.id) return;
        if (this.forgotten > 0) {
            this.forgotten--;
            return;
        }
        const { onPath } = this;
        this.onPath = undefined;
        if (path) onPath?.(path);
    }
}
