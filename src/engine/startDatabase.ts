import { DBManager } from '../db/DBManager';
import { findGameNames } from '../db/stages/findGameNames';

/**
 * Starts the database's second load stage, unless it has already started. If the start fails, the next call tries
 * again.
 */
export function startDatabase(): void {
    if (DBManager.isLoaded || DBManager.startedLazyInit) return;
    DBManager.startedLazyInit = true;
    DBManager.lazyInit().catch((error) => {
        console.error('[DBManager] The tables cannot be loaded:', error);
        DBManager.startedLazyInit = false;
    });
    // This doesn't delay the tables: the file worker searches only while no files are being loaded.
    findGameNames();
}
