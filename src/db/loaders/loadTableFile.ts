import { after } from '../../core/after';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';

/**
 * How long the game's start waits for a table that was lost because the connection failed. It then continues without
 * it.
 */
const LOST_FILE_PATIENCE_MS = 10_000;
/** How long the way to a map waits for tables that were lost before. */
const SECOND_TRY_PATIENCE_MS = 3_000;

export type TableContent = ArrayBuffer | Uint8Array<ArrayBuffer>;

/**
 * Loads a file that is read once. `done` is called once: after `onContent`, or when the file isn't worth waiting for.
 * If only the connection failed, it is called with `isLost`, and `onContent` may even be called after that.
 */
export function loadTableFile(
    path: string,
    onContent: (content: TableContent) => void,
    done: (isLost: boolean) => void,
): void {
    const onLoad = (content: TableContent) => {
        onContent(content);
        done(false);
    };
    const onError = () => {
        if (MemoryManager.getRetryDelayMs(path) === undefined) {
            done(false);
            return;
        }
        let isWaiting = true;
        const goOn = (isLost: boolean) => {
            if (isWaiting) done(isLost);
            isWaiting = false;
        };
        Client.loadFile<TableContent>(path, (content) => {
            onContent(content);
            goOn(false);
        });
        after(LOST_FILE_PATIENCE_MS, () => goOn(true));
    };
    Client.loadFile(path, onLoad, onError);
}

/** Requests files that were lost again. Tells whether one of them has arrived, or false if that takes too long. */
export function findLostFiles(paths: Iterable<string>): Promise<boolean> {
    const requests = Array.from(paths, (path) => {
        // The file is requested at once, however long the pause after its last failure would be.
        if (MemoryManager.getRetryDelayMs(path) !== undefined) MemoryManager.remove(undefined, path);
        return new Promise<boolean>((resolve, reject) => Client.loadFile(path, () => resolve(true), reject));
    });
    const patience = new Promise<boolean>((resolve) => after(SECOND_TRY_PATIENCE_MS, () => resolve(false)));
    return Promise.race([Promise.any(requests).catch(() => false), patience]);
}
