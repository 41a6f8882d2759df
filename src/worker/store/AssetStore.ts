import { errorText } from '../../core/errorText';
import { type LoadFileOptions, MISSING_ASSET, type RawFile } from '../../core/files/ThreadMessages';
import { DPK } from '../archive/DPK';
import { readBlobSync } from '../archive/readBlobSync';
import { type FileSource, LostFileError } from './FileSource';
import { FileSystem } from './FileSystem';
import { cleanName } from './gameFileName';
import { readBundledFile, readBundledIndex } from './readBundledFile';
import { recordAssetLoad } from './recordAssetLoad';

/** Turns a file's bytes into what is handed to whoever loads it. */
export type FileParser = (bytes: ArrayBuffer, options: LoadFileOptions | null) => unknown;

/** Gets a file's content or null, and what went wrong. */
type RawFileCallback = (content: RawFile | null, error: string | null) => void;

/** `isLost` says that the file is there and may come when it is asked for again. */
export type LoadCallback = (result: unknown, error: string | null, isLost?: boolean) => void;

/** The names of a list file's "0=data.dpk" entries in the order of their numbers. */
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

/** The places that are always asked. Patches and archives come in between them. */
const listFixedSources = (): FileSource[] => [
    { read: async (name) => FileSystem.getFileSync(name)?.arrayBuffer() },
    { read: readBundledFile, readIndex: readBundledIndex },
];

/** Finds game files wherever they lie: in patches, among the chosen files, in the archives or with the app. */
export class AssetStore {
    /** Address of the remote file server; empty without one. */
    static remoteClient = '';
    /** The open archives, in the order in which they are asked. */
    static gameFiles: DPK[] = [];
    /** Who is asked for a file, in this order. */
    static sources = listFixedSources();
    /** Names to load in place of others. Only maps go by them. */
    static filesAlias: Readonly<Record<string, string>> = {};
    /** By extension in lower case. Files of others are handed over as they are. */
    static parsers: Readonly<Record<string, FileParser>> = {};
    static onGameFileLoaded: (name: string) => void = () => {};
    static onGameFileError: (name: string, message: string) => void = () => {};

    /** Opens the archives: those of a list, or of a list file among the chosen files, else all there are. */
    static init(archives: string | readonly string[]): void {
        const names = typeof archives === 'string' ? AssetStore.readListFile(archives) : archives;
        if (!names) {
            const all = FileSystem.search(/\.dpk$/i);
            for (const file of all.sort((a, b) => a.size - b.size)) AssetStore.addGameFile(file);
            return;
        }
        for (const name of names) {
            // A list names files of its own folder, which may itself lie in the one that the player chose.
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

    /** Lets go of the archives and the patches. */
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

    /** Brings a file's bytes, or for some sounds the address to play them from. */
    static get(name: string, callback: RawFileCallback): void {
        AssetStore.read(name).then(
            (content) => callback(content, null),
            (error) => callback(null, errorText(error)),
        );
    }

    /** Brings what the parser of the file's extension makes of it; nothing of an empty file. */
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
        throw new Error(MISSING_ASSET + wanted);
    }

    private static async parse(name: string, options: LoadFileOptions | null): Promise<unknown> {
        if (!name) throw new Error('undefined ?');
        const content = await AssetStore.read(name);
        // Only sounds come as the address to play them from.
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
