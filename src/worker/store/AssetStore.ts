import { errorText } from '../../core/errorText';
import type { LoadFileOptions, RawFile } from '../../core/files/ThreadMessages';
import { DPK, type RawFileCallback } from '../archive/DPK';
import { readBlobSync } from '../archive/readBlobSync';
import { FileSystem } from './FileSystem';
import { cleanName } from './gameFileName';
import { readBundledFile } from './readBundledFile';

/** Turns a file's bytes into what is handed to whoever loads it. */
export type FileParser = (bytes: ArrayBuffer, options: LoadFileOptions | null) => unknown;

export type LoadCallback = (result: unknown, error: string | null) => void;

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

function parse(filename: string, content: RawFile, options: LoadFileOptions | null): unknown {
    // Only sounds come as the address to play them from.
    if (typeof content === 'string') return content;
    const extension = filename.slice(filename.lastIndexOf('.') + 1).toLowerCase();
    const parser = Object.hasOwn(AssetStore.parsers, extension) ? AssetStore.parsers[extension] : undefined;
    return parser ? parser(content as ArrayBuffer, options) : content;
}

/** Finds game files wherever they lie: among the chosen files, in the archives or with the app. */
export class AssetStore {
    /** Address of the remote file server; empty without one. */
    static remoteClient = '';
    /** The open archives, in the order in which they are asked. */
    static gameFiles: DPK[] = [];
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

    static clean(): void {
        AssetStore.gameFiles = [];
    }

    /** The names that match, which for an expression that isn't global is the first in each archive. */
    static search(pattern: RegExp): string[] {
        if (AssetStore.gameFiles.length === 0 && AssetStore.remoteClient) {
            return searchRemotely(AssetStore.remoteClient, pattern);
        }
        const found = AssetStore.gameFiles.flatMap((archive) => {
            const matches = archive.table.data.match(pattern) ?? [];
            return pattern.global ? matches : matches.slice(0, 1);
        });
        return [...new Set(found)];
    }

    /** Brings a file's bytes, or for some sounds the address to play them from. */
    static get(name: string, callback: RawFileCallback): void {
        const wanted = cleanName(name);
        const readChosen = (file: File) =>
            file.arrayBuffer().then(
                (bytes) => callback(bytes, null),
                (error) => callback(null, errorText(error)),
            );
        const readElsewhere = () => {
            const path = wanted.replaceAll('/', '\\');
            const isFound = AssetStore.gameFiles.some((archive) => archive.getFile?.(path, callback));
            if (!isFound) AssetStore.getHTTP(wanted, callback);
        };
        FileSystem.getFile(wanted, readChosen, readElsewhere);
    }

    /** Brings one of the files that ship with the app. */
    static getHTTP(name: string, callback: RawFileCallback): void {
        readBundledFile(name).then(
            (content) => callback(content, null),
            (error) => callback(null, errorText(error)),
        );
    }

    /** Brings what the parser of the file's extension makes of it. */
    static load(name: string, callback: LoadCallback, options: LoadFileOptions | null = null): void {
        if (!name) {
            callback(null, 'undefined ?');
            return;
        }
        const filename = name.trim();
        AssetStore.get(filename, (content, error) => {
            const isEmpty = typeof content === 'string' ? content === '' : !content?.byteLength;
            if (!content || isEmpty) {
                callback(null, error);
                return;
            }
            let result: unknown;
            try {
                result = parse(filename, content, options);
            } catch (failure) {
                callback(null, errorText(failure));
                return;
            }
            callback(result, null);
        });
    }

    private static readListFile(name: string): string[] | undefined {
        const file = FileSystem.search(name)[0];
        return file && readArchiveList(new TextDecoder().decode(readBlobSync(file)));
    }
}
