import { DBManager } from '../db/DBManager';
import { findGameNames } from '../db/stages/findGameNames';

/**
 * Starts the database's second load stage, unless it is running or has loaded all files. If the start fails, the next
 * call tries again. Never called in the middle of a map, because the stage also replaces the companions' scripts.
 */
export function startDatabase(): void {
    if (DBManager.isLoaded ? DBManager.lostFiles.size === 0 : DBManager.startedLazyInit) return;
    Object.assign(DBManager, { isLoaded: false, startedLazyInit: true });
    DBManager.lazyInit().catch((error) => {
        console.error('[DBManager] The tables cannot be loaded:', error);
        DBManager.startedLazyInit = false;
    });
    // This doesn't delay the tables: the file worker searches only while no files are being loaded.
    findGameNames();
}
