import { after } from '../../core/after';
import { Client } from '../../core/files/Client';
import { MemoryManager } from '../../core/files/MemoryManager';

/** The game goes on with what its tables hold by then, so this is how long it waits for a file that was lost on its way. */
const LOST_FILE_PATIENCE_MS = 10_000;

export type TableContent = ArrayBuffer | Uint8Array<ArrayBuffer>;

/**
 * Loads a file that is read once. `done` is called once, after the content or where nothing is to be waited for; the
 * content of a lost file may come even later.
 */
export function loadTableFile(path: string, onContent: (content: TableContent) => void, done: () => void): void {
    const onLoad = (content: TableContent) => {
        onContent(content);
        done();
    };
    const onError = () => {
        if (MemoryManager.getRetryDelayMs(path) === undefined) {
            done();
            return;
        }
        let isWaiting = true;
        const goOn = () => {
            if (isWaiting) done();
            isWaiting = false;
        };
        Client.loadFile<TableContent>(path, (content) => {
            onContent(content);
            goOn();
        });
        after(LOST_FILE_PATIENCE_MS, goOn);
    };
    Client.loadFile(path, onLoad, onError);
}
