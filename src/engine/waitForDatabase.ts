import { after } from '../core/after';
import { DBManager } from '../db/DBManager';
import { startDatabase } from './startDatabase';
import { showTableProgress } from './titleScreen';

const POLL_MS = 100;
const MAX_POLLS = 600;
const POLLS_A_TRY = 50;

/**
 * Waits for the database's second load stage, which it starts where that is still to do. Tells when the tables are there
 * (at once, if they are) or when a minute has passed without them. Returns the way to call the wait off; the load goes on.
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
    check(0);
    return () => cancel();
}
