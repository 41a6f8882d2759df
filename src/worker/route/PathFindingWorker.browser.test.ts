/*
 * Runs the path worker as a real module worker in the browser and checks the messages that come
 * back for two requests and one message of another type.
 */
import { afterEach, expect, test } from 'vitest';
import type { FindPathMessage, PathResultMessage } from './PathFindingWorker';

const worker = new Worker(new URL('./PathFindingWorker.ts', import.meta.url), { type: 'module' });
afterEach(() => worker.terminate());

test('answers each request once, with its name', async () => {
    const results: PathResultMessage[] = [];
    const answered = new Promise<void>((resolve) => {
        worker.onmessage = ({ data }) => {
            results.push(data);
            if (results.length === 2) resolve();
        };
    });
    const mapData = { width: 2, height: 1, cellTypes: Uint8Array.of(2, 2), walkableType: 2 };
    const request: FindPathMessage = {
        type: 'findPath',
        workerId: 'a',
        startX: 0,
        startY: 0,
        endX: 1,
        endY: 0,
        mapData,
    };
    // Messages are handled in order, so an answer to this one would come first and be among the
    // two results that are compared.
    worker.postMessage({ ...request, type: 'other' });
    worker.postMessage(request);
    // The end is now the start cell, so the path is empty, but an answer must still come.
    worker.postMessage({ ...request, workerId: 'b', endX: 0 });
    await answered;
    const path = [
        { x: 0, y: 0 },
        { x: 0, y: 0, isWarp: false },
    ];
    expect(results).toEqual([
        { type: 'pathResult', path, workerId: 'a' },
        { type: 'pathResult', path: [], workerId: 'b' },
    ]);
});
