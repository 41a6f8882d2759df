import { loadTableFile, type TableContent } from './loadTableFile';

/**
 * Hands over a game file's bytes. The promise is kept whether the file could be had and read or not; one that was lost
 * on its way is still read when it comes later.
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
    return new Promise((resolve) => loadTableFile(path, take, resolve));
}
