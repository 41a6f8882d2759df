import { Client } from '../../core/files/Client';

/** Hands over a game file's bytes. `done` is called once, whether the file could be had and read or not. */
export function readDataFile(
    path: string,
    read: (bytes: Uint8Array<ArrayBuffer>) => void,
    done: () => void,
    shownName = path,
): void {
    const onLoad = (content: ArrayBuffer | Uint8Array<ArrayBuffer>) => {
        console.log(`Loading file "${shownName}"...`);
        try {
            read(new Uint8Array(content));
        } catch (error) {
            console.error(`[DBManager] "${path}" cannot be read:`, error);
        }
        done();
    };
    Client.loadFile(path, onLoad, () => done());
}
