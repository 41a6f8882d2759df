import { after } from '../core/after';
import { DBManager } from '../db/DBManager';
import { findLostFiles } from '../db/loaders/loadTableFile';
import { startDatabase } from './startDatabase';
import { showTableProgress } from './titleScreen';

const POLL_MS = 100;
const MAX_POLLS = 600;
const POLLS_A_TRY = 50;

/**
 * Waits until the second stage of the database has loaded, and starts it if necessary: also again, if it went without
 * files that can be had now. Calls `onLoaded` when the tables are ready, or `onFailed` after a minute. Returns a function
 * that stops waiting, but not the loading.
 */
export function waitForDatabase(onLoaded: () => void, onFailed: () => void): () => void {
    let isWaiting = true;
    const check = (polls: number) => {
        if (!isWaiting) return;
        if (DBManager.isLoaded || polls >= MAX_POLLS) {
            DBManager.startedLazyInit = false;
            (DBManager.isLoaded ? onLoaded : onFailed)();
            return;
        }
        if (polls % POLLS_A_TRY === 0) startDatabase();
        after(POLL_MS, () => check(polls + 1));
    };
    const loadAgain = (hasArrived: boolean) => {
        if (isWaiting && hasArrived) startDatabase();
        check(0);
    };
    DBManager.onProgress = showTableProgress;
    if (DBManager.isLoaded && DBManager.lostFiles.size > 0) void findLostFiles(DBManager.lostFiles).then(loadAgain);
    else check(0);
    return () => {
        isWaiting = false;
    };
}
