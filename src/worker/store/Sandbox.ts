/** The functions of the browser's temporary file system that the file worker needs. Paths start at its root. */
export interface Sandbox {
    findFile(path: string): File | null;
    /** The files directly inside a folder; none when the folder doesn't exist. */
    listFiles(folder: string): File[];
    /** The names of the files and folders at the root. */
    listRoot(): string[];
    createFolder(path: string): void;
    writeFile(path: string, content: Blob, onprogress: (writtenBytes: number) => void): Promise<void>;
    /** Moves everything inside a folder to the root, under the same names. */
    moveToRoot(folder: string): void;
    /** Removes a file, or a folder with its content. */
    remove(path: string): void;
}

/** Opens the browser's temporary file system, with room for `sizeBytes`. Rejects when the browser refuses. */
export type OpenSandbox = (sizeBytes: number) => Promise<Sandbox>;
