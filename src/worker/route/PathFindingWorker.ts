import { findRoute, type RouteRequest, type RouteStep } from './findRoute';

export interface FindPathMessage extends RouteRequest {
    readonly type: 'findPath';
    /** Comes back with the result. */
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

// Only as a worker: tools load every module to see that it loads.
if ('WorkerGlobalScope' in globalThis) globalThis.addEventListener('message', answer);
