import type { RawFile } from '../../core/files/ThreadMessages';

/** A list of files that a source brings along. */
export interface FileIndex {
    /** A text that changes when the files may have changed. */
    readonly version: string;
    /** The files by normalised name. Null removes a file that later sources have. */
    readonly files: Readonly<Record<string, unknown>>;
}

/** The file exists, but the connection failed. It may arrive if it is requested again. */
export class LostFileError extends Error {}

/** A place that holds game files. */
export interface FileSource {
    /**
     * Reads a file. Undefined means that this source doesn't have it, and the next one is searched. An error ends the
     * search.
     */
    read(name: string): Promise<RawFile | undefined>;
    /**
     * Corrects the search results of the sources after this one. Sources that can't list their files have no such
     * function.
     */
    search?(pattern: RegExp, found: readonly string[]): string[];
    /** Reads the source's index, if it has one. Archives have directories instead. */
    readIndex?(): Promise<FileIndex>;
}
