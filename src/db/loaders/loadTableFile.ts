import { after } from '../../core/after';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';

/**
 * How long the game's start waits for a table that was lost because the connection failed. It then continues without
 * it.
 */
const LOST_FILE_PATIENCE_MS = 10_000;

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
