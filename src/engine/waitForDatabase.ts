import { after } from '../core/after';
import { DBManager } from '../db/DBManager';
import { startDatabase } from './startDatabase';
import { showTableProgress } from './titleScreen';

const POLL_MS = 100;
const MAX_POLLS = 600;
const POLLS_A_TRY = 50;

/**
 * Waits until the second stage of the database has loaded, and starts it if necessary. Calls `onLoaded` when the tables
 * are ready, or `onFailed` after a minute. Returns a function that stops waiting, but not the loading.
 */
export function waitForDatabase(onLoaded: () => void, onFailed: () => void): () => void {
    let cancel = () => {};
    const check = (polls: number) => {
        if (DBManager.isLoaded || polls >= MAX_POLLS) {
            DBManager.startedLazyInit = false;
            (DBManager.isLoaded ? onLoaded : onFailed)();
            return;
        }
        if (polls % POLLS_A_TRY === 0) startDatabase();
        cancel = after(POLL_MS, () => check(polls + 1));
    };
    DBManager.onProgress = showTableProgress;
    startDatabase();
    check(0);
    return () => cancel();
}
