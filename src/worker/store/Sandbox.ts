/** The platform's temporary file system, as far as the file worker uses it. Paths start at its root. */
export interface Sandbox {
    findFile(path: string): File | null;
    /** The files that lie directly in a folder; none when there is no such folder. */
    listFiles(folder: string): File[];
    /** Names of the files and folders that lie at the root. */
    listRoot(): string[];
    createFolder(path: string): void;
    writeFile(path: string, content: Blob, onprogress: (writtenBytes: number) => void): Promise<void>;
    /** Moves everything that lies directly in a folder to the root, under its own name. */
    moveToRoot(folder: string): void;
    /** Removes a file, or a folder with its content. */
    remove(path: string): void;
}

/** Rejects when the platform refuses. */
export type OpenSandbox = (sizeBytes: number) => Promise<Sandbox>;
