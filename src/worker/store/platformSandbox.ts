/*
 * Wraps the browser's prefixed file system in the `Sandbox` interface. The same temporary storage
 * is opened twice: the synchronous root serves searching, listing, moving and removing, while the
 * asynchronous root is used only for writing. Paths are resolved from the root, and `/` stands for
 * the root itself.
 */
import type { OpenSandbox, Sandbox } from './Sandbox';

// Chromium's web views still offer workers their old sandboxed file system, but under prefixed names that the type
// library lacks.

const TEMPORARY = 0;

interface EntrySync {
    readonly name: string;
    readonly isFile: boolean;
    moveTo(parent: DirectorySync, name?: string): void;
    remove(): void;
}

interface FileEntrySync extends EntrySync {
    file(): File;
}

interface DirectorySync extends EntrySync {
    createReader(): { readEntries(): EntrySync[] };
    getDirectory(path: string, options: { create: boolean }): DirectorySync;
    getFile(path: string, options: { create: boolean }): FileEntrySync;
    removeRecursively(): void;
}

interface FileWriter {
    onprogress: (event: ProgressEvent) => void;
    onwrite: () => void;
    onerror: () => void;
    readonly error: unknown;
    write(content: Blob): void;
}

interface WritableEntry extends FileSystemEntry {
    createWriter(onReady: (writer: FileWriter) => void, onError: (error: unknown) => void): void;
}

interface SandboxScope {
    webkitRequestFileSystem?(
        type: number,
        sizeBytes: number,
        onOpen: (fileSystem: FileSystem) => void,
        onError: (error: unknown) => void,
    ): void;
    webkitRequestFileSystemSync?(type: number, sizeBytes: number): { readonly root: DirectorySync };
}

/** Returns null for a missing file or folder, for which the file system throws. */
function findOrNull<Entry>(find: () => Entry): Entry | null {
    try {
        return find();
    } catch {
        return null;
    }
}

function listEntries(folder: DirectorySync): EntrySync[] {
    const reader = folder.createReader();
    const entries: EntrySync[] = [];
    // A reader hands out a folder in batches, and only an empty batch marks the end. Stopping
    // after the first one could lose entries of a large folder.
    for (;;) {
        const more = reader.readEntries();
        if (more.length === 0) return entries;
        entries.push(...more);
    }
}

/** Writes a file by the asynchronous file system, because only this one reports progress. */
function writeFile(
    root: FileSystemDirectoryEntry,
    path: string,
    content: Blob,
    onprogress: (writtenBytes: number) => void,
): Promise<void> {
    // Control passes through three callbacks: `getFile` creates or finds the entry, `open` asks
    // for its writer, and `write` starts writing. A failure in any of them rejects the promise.
    // The handlers are set before `write` is called, so no event is missed.
    return new Promise((resolve, reject) => {
        const write = (writer: FileWriter) => {
            writer.onprogress = (event) => onprogress(event.loaded);
            writer.onwrite = resolve;
            // The error is read inside the handler because the writer has none until writing
            // fails.
            writer.onerror = () => reject(writer.error);
            writer.write(content);
        };
        const open = (entry: FileSystemEntry) => (entry as WritableEntry).createWriter(write, reject);
        root.getFile(path, { create: true }, open, reject);
    });
}

function createSandbox(root: DirectorySync, asyncRoot: FileSystemDirectoryEntry): Sandbox {
    // Throws for a missing folder. `listFiles` turns this into an empty list, but `moveToRoot`
    // passes it on to its caller.
    const openFolder = (path: string) => (path === '/' ? root : root.getDirectory(path, { create: false }));
    return {
        findFile: (path) => findOrNull(() => root.getFile(path, { create: false }).file()),
        listFiles: (path) => {
            const folder = findOrNull(() => openFolder(path));
            const entries = folder ? listEntries(folder) : [];
            // Subfolders are left out, as only file entries have `file()`. The cast relies on the
            // filter before it.
            return entries.filter((entry) => entry.isFile).map((entry) => (entry as FileEntrySync).file());
        },
        listRoot: () => listEntries(root).map((entry) => entry.name),
        createFolder: (path) => {
            root.getDirectory(path, { create: true });
        },
        writeFile: (path, content, onprogress) => writeFile(asyncRoot, path, content, onprogress),
        moveToRoot: (path) => {
            // The entries are listed completely before the first one is moved, so moving can't
            // disturb the reading of the folder. Subfolders move as a whole, and the emptied
            // folder itself stays.
            for (const entry of listEntries(openFolder(path))) entry.moveTo(root, entry.name);
        },
        remove: (path) => {
            // The path is tried as a file first. If that fails, it is taken for a folder and
            // removed with its contents, which throws when there is no such folder either.
            const file = findOrNull(() => root.getFile(path, { create: false }));
            if (file) file.remove();
            else root.getDirectory(path, { create: false }).removeRecursively();
        },
    };
}

/** Opens the browser's sandbox; undefined in browsers without one. */
export function platformSandbox(): OpenSandbox | undefined {
    const scope = globalThis as SandboxScope;
    const { webkitRequestFileSystem: open, webkitRequestFileSystemSync: openSync } = scope;
    // Both forms are required, because progress comes from one and direct return values from the
    // other.
    if (!open || !openSync) return undefined;
    return async (sizeBytes) => {
        const fileSystem = await new Promise<FileSystem>((resolve, reject) =>
            open.call(scope, TEMPORARY, sizeBytes, resolve, reject),
        );
        return createSandbox(openSync.call(scope, TEMPORARY, sizeBytes).root, fileSystem.root);
    };
}
