// Chromium's web views still offer their old sandboxed file system, but under prefixed names that the type library
// lacks.

const TEMPORARY = 0;
/** The folder in which the file worker prepares a copy until it is complete. */
const UPLOAD_FOLDER = '__tmp_upload';

type OnError = (error: unknown) => void;

interface RemovableEntry extends FileSystemEntry {
    remove(onDone: () => void, onError: OnError): void;
    removeRecursively(onDone: () => void, onError: OnError): void;
}

interface SandboxScope {
    webkitRequestFileSystem?(
        type: number,
        sizeBytes: number,
        onOpen: (files: FileSystem) => void,
        onError: OnError,
    ): void;
    readonly navigator: {
        readonly webkitTemporaryStorage?: {
            queryUsageAndQuota(onUsage: (used: number) => void, onError: OnError): void;
        };
    };
}

const scope = globalThis as SandboxScope;

/** Lists everything that lies directly in a folder. The browser's reader gives it in portions. */
export async function listEntries(folder: FileSystemDirectoryEntry): Promise<FileSystemEntry[]> {
    const reader = folder.createReader();
    const entries: FileSystemEntry[] = [];
    for (;;) {
        const more = await new Promise<FileSystemEntry[]>((resolve, reject) => reader.readEntries(resolve, reject));
        if (more.length === 0) return entries;
        entries.push(...more);
    }
}

const removeEntry = (entry: FileSystemEntry) =>
    new Promise<void>((resolve, reject) =>
        (entry as RemovableEntry)[entry.isDirectory ? 'removeRecursively' : 'remove'](resolve, reject),
    );

async function listRoot(): Promise<FileSystemEntry[]> {
    const { root } = await new Promise<FileSystem>((resolve, reject) =>
        scope.webkitRequestFileSystem?.(TEMPORARY, 0, resolve, reject),
    );
    return listEntries(root);
}

async function measure(): Promise<number> {
    const storage = scope.navigator.webkitTemporaryStorage;
    if (!storage || !SavedFilesStore.isAvailable()) return 0;
    const used = await new Promise<number>((resolve, reject) => storage.queryUsageAndQuota(resolve, reject));
    if (used === 0) return 0;
    const unfinished = (await listRoot()).find(({ name }) => name === UPLOAD_FOLDER);
    if (!unfinished) return used;
    await removeEntry(unfinished);
    return measure();
}

/** The copy of the game files that the file worker keeps in the page's sandbox. */
export const SavedFilesStore = {
    isAvailable: (): boolean => scope.webkitRequestFileSystem !== undefined,

    /** Calls back with the size in bytes. The rest of an unfinished copy is deleted first. */
    getSize(callback: (bytes: number) => void): void {
        measure().then(callback, (error) => {
            console.warn('[Intro] The saved files cannot be measured', error);
            callback(0);
        });
    },

    /** Deletes the copy. Calls back with an error if something could not be deleted. */
    cleanup(callback: (error?: unknown) => void): void {
        listRoot()
            .then((entries) => Promise.all(entries.map(removeEntry)))
            .then(() => callback(), callback);
    },
};
