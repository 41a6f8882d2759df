import { findRoute, type RouteRequest, type RouteStep } from './findRoute';

export interface FindPathMessage extends RouteRequest {
    readonly type: 'findPath';
    /** A text that is sent back with the result. */
    readonly workerId: string;
}

export interface PathResultMessage {
    readonly type: 'pathResult';
    readonly path: readonly RouteStep[];
    readonly workerId: string;
}

function answer({ data }: MessageEvent<FindPathMessage>): void {
    if (data?.type !== 'findPath') return;
    const result: PathResultMessage = { type: 'pathResult', path: findRoute(data), workerId: data.workerId };
    globalThis.postMessage(result);
}

// Tools load every module to check it, so the work starts only inside a worker.
if ('WorkerGlobalScope' in globalThis) globalThis.addEventListener('message', answer);
