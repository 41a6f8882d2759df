import { loadTableFile, type TableContent } from './loadTableFile';

/**
 * Loads a game file's bytes. The promise never fails, even if the file is missing or damaged. A file that was lost
 * because the connection failed is still read when it arrives later.
 */
export function readDataFile(
    path: string,
    read: (bytes: Uint8Array<ArrayBuffer>) => void,
    shownName = path,
): Promise<void> {
    const take = (content: TableContent) => {
        console.log(`Loading file "${shownName}"...`);
        try {
            read(new Uint8Array(content));
        } catch (error) {
            console.error(`[DBManager] "${path}" cannot be read:`, error);
        }
    };
    return new Promise((resolve) => loadTableFile(path, take, () => resolve()));
}
