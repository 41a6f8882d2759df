import { DBManager } from '../db/DBManager';
import { findGameNames } from '../db/stages/findGameNames';

/** Begins the database's second load stage where that is still to do. One that couldn't begin can be started again. */
export function startDatabase(): void {
    if (DBManager.isLoaded || DBManager.startedLazyInit) return;
    DBManager.startedLazyInit = true;
    DBManager.lazyInit().catch((error) => {
        console.error('[DBManager] The tables cannot be loaded:', error);
        DBManager.startedLazyInit = false;
    });
    // The search waits until these tables have been read.
    findGameNames();
}
