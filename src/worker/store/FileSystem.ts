import { lowerAscii } from '../../core/bytes/lowerAscii';
import type { ChosenFile, SaveProgress, StorageQuota } from '../../core/files/ThreadMessages';
import { cachePath, decodeCacheName } from './cachePath';
import { copyToSandbox, type StoredFile } from './copyToSandbox';
import { platformSandbox } from './platformSandbox';
import type { OpenSandbox, Sandbox } from './Sandbox';

const RETRY_DELAY_MS = 100;
const CLEANUP_RETRIES = 3;

const ERROR_NAMES: Readonly<Record<number, string>> = {
    1: 'NOT_FOUND_ERR',
    2: 'SECURITY_ERR',
    7: 'INVALID_STATE_ERR',
    9: 'INVALID_MODIFICATION_ERR',
    22: 'QUOTA_EXCEEDED_ERR',
};

interface FileSystemHooks {
    onready(): void;
    onprogress(progress: SaveProgress): void;
    onuploaded(): void;
    onerror(errorName: string): void;
}

const fileSystemErrorName = (error: unknown) => ERROR_NAMES[(error as DOMException).code] ?? 'Unknown Error';

function toMatcher(pattern: string | RegExp): (name: string) => boolean {
    // When the expression is global, `test` would continue after its last match. `search` always starts at the
    // beginning.
    if (typeof pattern !== 'string') return (name) => name.search(pattern) >= 0;
    const wanted = pattern.toLowerCase();
    return (name) => name.toLowerCase() === wanted;
}

/** The files that the player chose and, where the platform has a sandbox for it, the copy that an earlier run made. */
export class FileSystem {
    /** Opens the browser's sandbox; undefined in browsers without one. */
    static openSandbox: OpenSandbox | undefined = platformSandbox();

    private static hooks: Partial<FileSystemHooks> = {};
    private static sandbox: Sandbox | undefined;
    private static files: readonly StoredFile[] = [];
    private static filesByPath: ReadonlyMap<string, StoredFile> = new Map();

    static bind<Name extends keyof FileSystemHooks>(name: Name, handler: FileSystemHooks[Name]): void {
        FileSystem.hooks[name] = handler;
    }

    /** Takes the chosen files, then calls `onready`, even if the browser refuses the sandbox. */
    static async init(files: readonly ChosenFile[], save: boolean, quota: StorageQuota): Promise<void> {
        const { onready } = FileSystem.hooks;
        FileSystem.sandbox = undefined;
        FileSystem.keepFiles(
            files.map(({ file, path }) => Object.assign(file, { _path: path.replace(/\\{1,2}/g, '/') })),
        );
        const sandbox = FileSystem.openSandbox && (await FileSystem.requestSandbox(FileSystem.openSandbox, quota));
        if (sandbox && save && files.length > 0) FileSystem.copyFiles(sandbox);
        onready?.();
    }

    static getFileSync(path: string): File | null {
        const wanted = path.replaceAll('\\', '/');
        const sandbox = FileSystem.answeringSandbox();
        if (sandbox) return sandbox.findFile(`/${cachePath(wanted)}`) ?? sandbox.findFile(`/${wanted}`);
        const find = (key: string) => FileSystem.filesByPath.get(key);
        return find(lowerAscii(wanted)) ?? find(wanted.toLowerCase()) ?? null;
    }

    /** The files whose whole name equals a text, in upper or lower case, or matches an expression. */
    static search(pattern: string | RegExp): File[] {
        const matches = toMatcher(pattern);
        const sandbox = FileSystem.answeringSandbox();
        if (!sandbox) return FileSystem.files.filter((file) => matches(file.name));
        const cached = sandbox.listFiles(`/${cachePath('')}`).filter((file) => matches(decodeCacheName(file.name)));
        const names = new Set(cached.map((file) => decodeCacheName(file.name)));
        const plain = sandbox.listFiles('/').filter((file) => matches(file.name) && !names.has(file.name));
        return [...cached, ...plain];
    }

    /** Removes all files from the sandbox. */
    static async cleanup(): Promise<void> {
        const { sandbox } = FileSystem;
        let retries = CLEANUP_RETRIES;
        const remove = async (path: string): Promise<void> => {
            try {
                sandbox?.remove(path);
            } catch (error) {
                if ((error as Error).name !== 'InvalidModificationError' || retries === 0) {
                    console.warn('Failed to remove entry:', error);
                    return;
                }
                retries--;
                await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
                await remove(path);
            }
        };
        for (const name of sandbox?.listRoot() ?? []) await remove(`/${name}`);
    }

    /** The sandbox, if it may answer requests. While there are chosen files, its copy is old or unfinished. */
    private static answeringSandbox(): Sandbox | undefined {
        return FileSystem.files.length === 0 ? FileSystem.sandbox : undefined;
    }

    private static keepFiles(files: readonly StoredFile[]): void {
        FileSystem.files = files;
        // If paths differ only in upper and lower case, the first one counts. Two Korean names can become the same in
        // lower case, so each file also keeps its exact path.
        const fromLast = [...files].reverse();
        FileSystem.filesByPath = new Map([
            ...fromLast.map((file) => [file._path.toLowerCase(), file] as const),
            ...fromLast.map((file) => [lowerAscii(file._path), file] as const),
        ]);
    }

    private static async requestSandbox(open: OpenSandbox, quota: StorageQuota): Promise<Sandbox | undefined> {
        const chosenBytes = FileSystem.files.reduce((total, file) => total + file.size, 0);
        try {
            FileSystem.sandbox = await open(chosenBytes || quota.used || quota.remaining);
        } catch (error) {
            FileSystem.hooks.onerror?.(fileSystemErrorName(error));
        }
        return FileSystem.sandbox;
    }

    /**
     * Replaces the sandbox's content with the chosen files. Requests are then answered from this copy, in later runs
     * too.
     */
    private static async copyFiles(sandbox: Sandbox): Promise<void> {
        const files = FileSystem.files.filter((file) => !file.name.startsWith('.'));
        FileSystem.keepFiles(files);
        const isWanted = () => FileSystem.files === files;
        try {
            await FileSystem.cleanup();
            if (!isWanted()) return;
            const isCopied = await copyToSandbox(sandbox, files, isWanted, (progress) =>
                FileSystem.hooks.onprogress?.(progress),
            );
            if (!isCopied) return;
            FileSystem.keepFiles([]);
            FileSystem.hooks.onuploaded?.();
        } catch (error) {
            if (!isWanted()) return;
            // An unfinished copy is useless and takes up storage.
            try {
                await FileSystem.cleanup();
            } finally {
                FileSystem.hooks.onerror?.(fileSystemErrorName(error));
            }
        }
    }
}
