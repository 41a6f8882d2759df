import { Client } from '../../core/files/Client';

/**
 * Hands over a game file's bytes. `done` is called once, whether the file could be had and read or not; one that was
 * lost on its way is still read when it comes later.
 */
export function readDataFile(
    path: string,
    read: (bytes: Uint8Array<ArrayBuffer>) => void,
    done: () => void,
    shownName = path,
): void {
    const take = (content: ArrayBuffer | Uint8Array<ArrayBuffer>) => {
        console.log(`Loading file "${shownName}"...`);
        try {
            read(new Uint8Array(content));
        } catch (error) {
            console.error(`[DBManager] "${path}" cannot be read:`, error);
        }
    };
    const onLoad = (content: ArrayBuffer) => {
        take(content);
        done();
    };
    const onError = () => {
        done();
        Client.loadFile(path, take);
    };
    Client.loadFile(path, onLoad, onError);
}
