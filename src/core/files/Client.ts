import { after } from '../after';
import { errorText } from '../errorText';
import { ImageLoader } from '../images/ImageLoader';
import { ConfigStore } from '../state/ConfigStore';
import { Executable } from '../state/Executable';
import { PACKETVER } from '../state/PACKETVER';
import type { ErrorListener } from './MemoryItem';
import { MemoryManager } from './MemoryManager';
import { SaveProgressBar } from './SaveProgressBar';
import { type ReplyCallback, Thread } from './Thread';
import type { ChosenFile, LoadFileOptions, RawFile, StorageQuota } from './ThreadMessages';

const DEFAULT_LIST_FILE = 'DATA.INI';
/** A link date before this day can't be that of a game executable. */
const EARLIEST_DATE = 20_000_000;
/** The name of the error that the file system gives when the storage is full. */
const NO_ROOM = 'QUOTA_EXCEEDED_ERR';
const WITH_TEXTURES = /(spr|pal|str)$/;

/** A file that the player chose, with its path as the picker or the drop gave it. */
export type PickedFile = File & { readonly fullPath?: string; readonly relativePath?: string };

/** Archives to open instead of the files that the player chose. */
interface ArchiveChoice {
    readonly files: readonly File[];
    /**
     * Called with the number of opened archives, or the error that prevented it. Returning false stops the start-up.
     */
    accept(openedCount: number, error: string | null | undefined): boolean;
}

type Request<Content> = (name: string, onload: (content: Content) => void, onerror: ErrorListener) => unknown;

const toChosenFile = (file: PickedFile): ChosenFile => ({
    file,
    path: file.fullPath || file.relativePath || file.webkitRelativePath || file.name,
});

/** Takes the client date from the configuration, else from an executable among the chosen files. */
function findClientDate(files: readonly PickedFile[]): void {
    const packetver = ConfigStore.get('packetver');
    if (typeof packetver === 'number' && packetver !== 0) {
        PACKETVER.value = packetver;
        return;
    }
    if (packetver && !/^executable$/i.test(String(packetver))) return;
    const executable = files.find(Executable.isWOExec);
    if (!executable) return;
    Executable.getDate(executable, (date) => {
        if (date > EARLIEST_DATE) PACKETVER.value = date;
    }).catch((error) => console.error(error));
}

const isBitmap = (filename: string) => filename.endsWith('bmp');

/**
 * Makes the magenta of an image transparent. The result is a "data:" address, which many users can share and nobody has
 * to free.
 */
function keyOutImage(address: string): Promise<string> {
    return new Promise<string>((resolve, reject) => {
        ImageLoader.load(address, function () {
            if (this) resolve(this.toDataURL());
            else reject(new Error('Client::loadFile() - The image cannot be decoded'));
        });
    }).finally(() => URL.revokeObjectURL(address));
}

/** Adds the parts of a loaded file that only the page can create, such as textures. */
function prepareLoadedFile(filename: string, content: unknown, { keyOut }: LoadFileOptions): unknown {
    if (keyOut && String(content).startsWith('blob:')) return keyOutImage(content as string);
    if (!WITH_TEXTURES.test(filename)) return content;
    if (!Client.addTextures) throw new Error('Client::loadFile() - The renderer has not started yet');
    return Client.addTextures(filename, content);
}

let progressBar: SaveProgressBar | undefined;

function showSaveProgress(): void {
    progressBar?.dispose(); // the bar of an earlier choice of files
    const bar = new SaveProgressBar();
    progressBar = bar;
    Thread.hook('CLIENT_SAVE_PROGRESS', (progress) => bar.update(progress.total));
    Thread.hook('CLIENT_SAVE_COMPLETE', () => bar.dispose());
    Thread.hook('CLIENT_SAVE_ERROR', (name) =>
        bar.fail(name === NO_ROOM ? 'No room to save the game files.' : 'The game files could not be saved.'),
    );
}

/** The free storage, measured while the player still looked at the start page. */
let measured: StorageQuota | undefined;

async function measureStorage(): Promise<StorageQuota> {
    try {
        const { usage = 0, quota = 0 } = await navigator.storage.estimate();
        return { used: usage, remaining: quota };
    } catch {
        return { used: 0, remaining: 0 };
    }
}

/** Requests a file again after a failed connection, if anybody still waits for it. */
function requestAgain(name: string, request: () => void): void {
    const delayMs = MemoryManager.getRetryDelayMs(name);
    if (delayMs === undefined) return;
    after(delayMs, () => {
        if (!MemoryManager.isAwaited(name)) return;
        if (MemoryManager.isDue(name)) request();
        else requestAgain(name, request);
    });
}

function requestRawFile(name: string, args: LoadFileOptions | null): void {
    Thread.send('GET_FILE', { filename: name, args }, (content, error, _request, isLost) => {
        MemoryManager.set(name, content, error, isLost);
        requestAgain(name, () => requestRawFile(name, args));
    });
}

function requestParsedFile(name: string, args: LoadFileOptions): void {
    const options = isBitmap(name) ? { keyOut: true, ...args } : args;
    Thread.send('LOAD_FILE', { filename: name, args: options }, async (content, error, _request, isLost) => {
        try {
            const prepared = content && !error ? await prepareLoadedFile(name, content, options) : null;
            MemoryManager.set(name, prepared, error, isLost);
        } catch (failure) {
            // The page may succeed with this file later, for example when the renderer has started.
            MemoryManager.set(name, null, errorText(failure), true);
        }
        requestAgain(name, () => requestParsedFile(name, args));
    });
}

/** Requests the files one after another. A file that fails leaves its place in the list empty. */
function requestAll<Content>(
    request: Request<Content>,
    names: readonly string[],
    callback: (...contents: (Content | undefined)[]) => void,
): void {
    const contents = new Array<Content | undefined>(names.length);
    const requestFrom = (position: number) => {
        if (position === names.length) {
            callback(...contents);
            return;
        }
        const next = () => requestFrom(position + 1);
        const store = (content: Content) => {
            contents[position] = content;
            next();
        };
        request(names[position], store, next);
    };
    requestFrom(0);
}

/**
 * The page's access to the game's files: requests them from the file worker and keeps the answers in a memory cache.
 */
export const Client = {
    /**
     * Creates the textures of a sprite, palette or effect and returns the content to cache. The renderer fills this in.
     */
    addTextures: undefined as ((filename: string, content: unknown) => unknown) | undefined,

    /** Called with the number of archives that opened, an error text if there was one, and the request's data. */
    onFilesLoaded: (() => {}) as ReplyCallback<'CLIENT_INIT'>,

    /** Lets a launcher choose the archives before the game starts. The launcher fills this in. */
    chooseArchives: undefined as (() => ArchiveChoice | undefined) | undefined,

    /** Does the slow steps of the first `init` in advance. */
    async preload(): Promise<void> {
        Thread.preload();
        measured = await measureStorage();
    },

    /** Lets the worker open the archives among the files that the player chose. */
    async init(pickedFiles: readonly PickedFile[]): Promise<void> {
        const choice = Client.chooseArchives?.();
        const files = choice?.files ?? pickedFiles;
        findClientDate(files);
        const remoteClient = ConfigStore.get('remoteClient', '');
        if (remoteClient) Thread.send('SET_HOST', remoteClient);
        if (files.length > 0) showSaveProgress();
        const data = {
            files: files.map(toChosenFile),
            dpkList: ConfigStore.get<string | readonly string[]>('dpkList', '') || DEFAULT_LIST_FILE,
            save: Boolean(ConfigStore.get('saveFiles')),
            quota: measured ?? (await measureStorage()),
        };
        measured = undefined;
        Thread.send('CLIENT_INIT', data, (...reply) => {
            if (!choice || choice.accept(reply[0] ?? 0, reply[1])) Client.onFilesLoaded(...reply);
        });
    },

    /**
     * Loads a game file's raw content. It is returned if it is in the cache, and passed to `onload` in any case. With
     * `onerror`, a failure ends the request; without it, `onload` may still be called later, when the file can be had.
     */
    getFile(
        name: string,
        onload?: (content: RawFile) => void,
        onerror?: ErrorListener,
        args: LoadFileOptions | null = null,
    ): RawFile | undefined {
        if (MemoryManager.isDue(name)) requestRawFile(name, args);
        return MemoryManager.get(name, onload as (content: unknown) => void, onerror) as RawFile | undefined;
    },

    /**
     * Loads a game file's parsed content, in the same way as `getFile`. The caller knows its type by the file's
     * extension.
     */
    loadFile<Content = unknown>(
        name: string,
        onload?: (content: Content) => void,
        onerror?: ErrorListener,
        args: LoadFileOptions = {},
    ): Content | undefined {
        if (MemoryManager.isDue(name)) requestParsedFile(name, args);
        return MemoryManager.get(name, onload as (content: unknown) => void, onerror) as Content | undefined;
    },

    getFiles(names: readonly string[], callback: (...contents: (RawFile | undefined)[]) => void): void {
        requestAll(Client.getFile, names, callback);
    },

    loadFiles<Content = unknown>(
        names: readonly string[],
        callback: (...contents: (Content | undefined)[]) => void,
    ): void {
        requestAll(Client.loadFile<Content>, names, callback);
    },

    /** Finds the names of all files in the archives that match the expression, which should be global. */
    search(expression: RegExp, callback: ReplyCallback<'SEARCH_FILE'>): void {
        Thread.send('SEARCH_FILE', expression, callback);
    },
};
