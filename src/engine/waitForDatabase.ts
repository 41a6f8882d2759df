import { after } from '../core/after';
import { DBManager } from '../db/DBManager';

const POLL_MS = 100;
const MAX_POLLS = 600;

/**
 * Starts the database's second load stage where that is still to do, and tells when its tables are there (at once, if
 * they are) or when a minute has passed without them. Returns the way to call the wait off; the load then goes on.
 */
export function waitForDatabase(onLoaded: () => void, onFailed: () => void): () => void {
    let cancel = () => {};
    const check = (polls: number) => {
        if (DBManager.isLoaded || polls >= MAX_POLLS) {
            DBManager.startedLazyInit = false;
            (DBManager.isLoaded ? onLoaded : onFailed)();
            return;
        }
        if (!DBManager.startedLazyInit) {
            DBManager.startedLazyInit = true;
            DBManager.lazyInit().catch((error) => console.error('[DBManager] The tables cannot be loaded:', error));
        }
        cancel = after(POLL_MS, () => check(polls + 1));
    };
    check(0);
    return () => cancel();
}
