import { errorText } from '../../core/errorText';
import type { LoadFileOptions, RawFile } from '../../core/files/ThreadMessages';
import { DPK } from '../archive/DPK';
import { readBlobSync } from '../archive/readBlobSync';
import { type FileSource, LostFileError } from './FileSource';
import { FileSystem } from './FileSystem';
import { cleanName } from './gameFileName';
import { readBundledFile, readBundledIndex } from './readBundledFile';
import { recordAssetLoad } from './recordAssetLoad';

/** Turns a file's bytes into the content that callers of `load` get. */
export type FileParser = (bytes: ArrayBuffer, options: LoadFileOptions | null) => unknown;

/** Called with a file's content, or with null and an error text. `isLost` means the same as in `LoadCallback`. */
type RawFileCallback = (content: RawFile | null, error: string | null, isLost?: boolean) => void;

/** Called with the result or an error. `isLost` means that the file exists and may arrive if it is requested again. */
export type LoadCallback = (result: unknown, error: string | null, isLost?: boolean) => void;

/** The archive names in a list file, in the order of the numbers in "0=data.dpk". */
function readArchiveList(text: string): string[] {
    const names = new Map([...text.matchAll(/(\d+)=(\S+)/g)].map(([, number, name]) => [Number(number), name!]));
    return [...names].sort(([a], [b]) => a - b).map(([, name]) => name);
}

function searchRemotely(address: string, pattern: RegExp): string[] {
    const request = new XMLHttpRequest();
    request.open('POST', address, false);
    request.setRequestHeader('Content-type', 'application/x-www-form-urlencoded');
    request.overrideMimeType('text/plain; charset=ISO-8859-1');
    request.send(`filter=${encodeURIComponent(pattern.source)}`);
    return request.responseText.split('\n');
}

/** The sources that always exist. Patches and archives are added between them. */
const listFixedSources = (): FileSource[] => [
    { read: async (name) => FileSystem.getFileSync(name)?.arrayBuffer() },
    { read: readBundledFile, readIndex: readBundledIndex },
];

/** Finds game files in all sources: patches, the chosen files, the archives and the files that ship with the app. */
export class AssetStore {
    /** The address of the remote file server, or empty. */
    static remoteClient = '';
    /** The open archives, in the order in which they are searched. */
    static gameFiles: DPK[] = [];
    /** The sources of files, in the order in which they are searched. */
    static sources = listFixedSources();
    /** Names to load instead of others. Used for maps only. */
    static filesAlias: Readonly<Record<string, string>> = {};
    /** Parsers by file extension in lower case. A file without a parser is passed on as it is. */
    static parsers: Readonly<Record<string, FileParser>> = {};
    static onGameFileLoaded: (name: string) => void = () => {};
    static onGameFileError: (name: string, message: string) => void = () => {};
    static onDamagedPatch: () => void = () => {};

    /** Opens archives: those in a list or in a chosen list file, or else all that were chosen. */
    static init(archives: string | readonly string[]): void {
        const names = typeof archives === 'string' ? AssetStore.readListFile(archives) : archives;
        if (!names) {
            const all = FileSystem.search(/\.dpk$/i);
            for (const file of all.sort((a, b) => a.size - b.size)) AssetStore.addGameFile(file);
            return;
        }
        for (const name of names) {
            // A list names files in its own folder, which may lie inside the folder that the player chose.
            const file = FileSystem.getFileSync(name) ?? FileSystem.search(name)[0];
            if (file) AssetStore.addGameFile(file);
            else AssetStore.onGameFileError(name, 'The file is not among the chosen game files');
        }
    }

    static addGameFile(file: File): void {
        const archive = new DPK();
        try {
            archive.load(file);
        } catch (error) {
            AssetStore.onGameFileError(file.name, errorText(error));
            return;
        }
        AssetStore.gameFiles.push(archive);
        AssetStore.onGameFileLoaded(file.name);
    }

    /** Closes the archives and removes the patches. */
    static clean(): void {
        AssetStore.gameFiles = [];
        AssetStore.sources = listFixedSources();
    }

    static search(pattern: RegExp): string[] {
        const { gameFiles, remoteClient, sources } = AssetStore;
        const remote = gameFiles.length === 0 && remoteClient ? searchRemotely(remoteClient, pattern) : [];
        const search = (found: string[], source: FileSource) => source.search?.(pattern, found) ?? found;
        return [...new Set(sources.reduceRight(search, remote))];
    }

    /** Loads a file's bytes. For some sounds it is the address from which they are played. */
    static get(name: string, callback: RawFileCallback): void {
        AssetStore.read(name).then(
            (content) => callback(content, null),
            (error) => callback(null, errorText(error), error instanceof LostFileError),
        );
    }

    /** Loads a file and parses it by its extension. An empty file gives no result. */
    static load(name: string, callback: LoadCallback, options: LoadFileOptions | null = null): void {
        const record = recordAssetLoad(name);
        const finish: LoadCallback = (result, error, isLost) => {
            record(result, error);
            callback(result, error, isLost);
        };
        AssetStore.parse(name, options).then(
            (result) => finish(result, null),
            (error) => finish(null, errorText(error), error instanceof LostFileError),
        );
    }

    private static async read(name: string): Promise<RawFile> {
        const wanted = cleanName(name);
        for (const source of AssetStore.sources) {
            const content = await source.read(wanted);
            if (content !== undefined) return content;
        }
        throw new Error(`Missing game asset: ${wanted}`);
    }

    private static async parse(name: string, options: LoadFileOptions | null): Promise<unknown> {
        if (!name) throw new Error('undefined ?');
        const content = await AssetStore.read(name);
        // Only a sound is an address instead of bytes.
        if (typeof content === 'string') return content;
        if (content.byteLength === 0) return null;
        const filename = name.trim();
        const extension = filename.slice(filename.lastIndexOf('.') + 1).toLowerCase();
        const parser = Object.hasOwn(AssetStore.parsers, extension) ? AssetStore.parsers[extension] : undefined;
        return parser ? parser(content as ArrayBuffer, options) : content;
    }

    private static readListFile(name: string): string[] | undefined {
        const file = FileSystem.search(name)[0];
        return file && readArchiveList(new TextDecoder().decode(readBlobSync(file)));
    }
}
